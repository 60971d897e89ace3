import { mendLists } from '../api/mend-lists';
import type { RealtimeMessage } from './realtime.model';

/** The record that a message carries; nothing for a malformed message, which must not end its stream. */
export function parseMessage({ name, data }: RealtimeMessage): object | undefined {
  try {
    const record: unknown = JSON.parse(data);
    if (typeof record !== 'object' || !record) throw new TypeError('The data is not a record.');
    mendLists(record);
    return record;
  } catch (error) {
    console.warn(`Skipped the realtime message "${name}".`, error);
    return undefined;
  }
}

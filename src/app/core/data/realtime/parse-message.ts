import { normaliseLists } from '@core/api/http/normalise-lists';
import type { RealtimeMessage } from '@core/api/models/realtime.model';

/** Returns the message's record, or undefined for a malformed message, which must not end the stream. */
export function parseMessage({ name, data }: RealtimeMessage): object | undefined {
  try {
    const record: unknown = JSON.parse(data);
    if (typeof record !== 'object' || !record) throw new TypeError('The data is not a record.');
    normaliseLists(record);
    return record;
  } catch (error) {
    console.warn(`Skipped the realtime message "${name}".`, error);
    return undefined;
  }
}

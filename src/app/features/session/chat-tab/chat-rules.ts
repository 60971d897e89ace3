import { isSameLocalDay } from '@core/time/local-day';
import type { SessionChatMessage } from './session-chat.model';

const GROUPING_MS = 40_000;

/** Oldest first. The history and the channel give one message different ids, so a copy is known by its uuid too. */
export function mergeMessages(
  held: readonly SessionChatMessage[],
  arrived: readonly SessionChatMessage[],
): SessionChatMessage[] {
  const seen = new Set<unknown>();
  return [...held, ...arrived]
    .filter(({ id, uuid }) => {
      if (seen.has(id) || (uuid && seen.has(uuid))) return false;
      seen.add(id).add(uuid);
      return true;
    })
    .sort((a, b) => Number(a.time > b.time) - Number(a.time < b.time));
}

/** Any attendee can publish on the channel, so nothing about a message is taken on trust. */
export function isChatMessage(data: object): data is SessionChatMessage {
  const { uuid, message, time, author } = data as Record<string, unknown>;
  const { id, first_name, last_name } = (author ?? {}) as Record<string, unknown>;
  return (
    [uuid, message, time, first_name ?? '', last_name ?? ''].every((text) => typeof text === 'string') &&
    typeof id === 'number' &&
    !Number.isNaN(Date.parse(time as string))
  );
}

export function isSubsequent(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return (
    previous?.author.id === message.author.id && Date.parse(message.time) - Date.parse(previous.time) < GROUPING_MS
  );
}

export function isTimeBreak(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return !previous || !isSameLocalDay(message.time, previous.time);
}

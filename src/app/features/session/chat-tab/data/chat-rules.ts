import type { CursorPage } from '@core/api/http/api.model';
import { isSameLocalDay } from '@core/util/time/local-day';
import type { SessionChatMessage } from './session-chat.model';

const MAX_GROUPING_GAP_MS = 40_000;
const CLOCK_TOLERANCE_MS = 60_000;

/** The HTML tags that a message may contain. */
const MESSAGE_TAGS = ['a', 'b', 'strong', 'ul', 'p', 'pv-tag'];

const ATTRIBUTE = String.raw`\s+[\w-]+=(?:"[^"]*"|'[^']*'|[^\s"'>]+)`;
const OTHER_BRACKET = new RegExp(String.raw`<(?!/?(?:${MESSAGE_TAGS.join('|')})(?:${ATTRIBUTE})*\s*/?>)`, 'gi');

/** Escapes each "<" that doesn't start a supported tag. Messages are HTML, so "x<y" would hide the rest of the line. */
export function escapeUnsupportedTags(html: string): string {
  return html.replace(OTHER_BRACKET, '&lt;');
}

/**
 * Adds new messages without duplicates, oldest first. The history and the channel give the same message different ids,
 * so messages are compared by their uuid if they have one. If possible, sorts only the new messages, because there may
 * be thousands of existing ones.
 */
export function mergeMessages(
  existing: readonly SessionChatMessage[],
  arrived: readonly SessionChatMessage[],
): SessionChatMessage[] {
  const newMessages = new Map(arrived.map((message) => [keyOf(message), message]));
  for (const message of existing) newMessages.delete(keyOf(message));
  const added = [...newMessages.values()].sort(byTime);
  const newestExisting = existing.at(-1);
  const oldestAdded = added[0];
  const merged = existing.concat(added);
  return newestExisting && oldestAdded && byTime(oldestAdded, newestExisting) < 0 ? merged.sort(byTime) : merged;
}

/**
 * Whether the newest page of the history connects to the existing messages. If not, messages in between are missing, or
 * existing messages were deleted. Tolerates differences between clocks: a message's time is from its sender's device,
 * but the server may sort by its own clock.
 */
export function isContiguous(
  { results, next }: CursorPage<SessionChatMessage>,
  existing: readonly SessionChatMessage[],
): boolean {
  const stored = new Set(results.map(keyOf));
  const [oldest] = results.toSorted(byTime);
  if (!next || !oldest) return existing.every((message) => stored.has(keyOf(message)));
  const coveredUntil = Date.parse(oldest.time) + CLOCK_TOLERANCE_MS;
  return (
    existing.some((message) => keyOf(message) === keyOf(oldest)) &&
    existing.every((message) => stored.has(keyOf(message)) || Date.parse(message.time) <= coveredUntil)
  );
}

function keyOf({ uuid, id }: SessionChatMessage): string | number {
  return uuid || id;
}

/**
 * Returns the message's time as a number, or 0 if there is no message. The original strings can't be compared, because
 * servers and devices use different time zones.
 */
export function timeOf(message: SessionChatMessage | undefined): number {
  return message ? Date.parse(message.time) : 0;
}

function byTime(a: SessionChatMessage, b: SessionChatMessage): number {
  return timeOf(a) - timeOf(b);
}

/** Validates a message from the channel, because any attendee can publish there. */
export function isChatMessage(data: object): data is SessionChatMessage {
  const { uuid, message, time, author } = data as Record<string, unknown>;
  const { id, title, first_name, last_name, pronouns, app_picture, job_title, company } = (author ?? {}) as Record<
    string,
    unknown
  >;
  const authorTexts = [title, first_name, last_name, pronouns, app_picture, job_title, company].map(
    (text) => text ?? '',
  );
  return (
    [uuid, message, time, ...authorTexts].every((text) => typeof text === 'string') &&
    typeof id === 'number' &&
    !Number.isNaN(Date.parse(time as string))
  );
}

export function isSubsequent(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return (
    !!previous &&
    previous.author?.id === message.author?.id &&
    Date.parse(message.time) - Date.parse(previous.time) < MAX_GROUPING_GAP_MS
  );
}

export function isTimeBreak(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return !previous || !isSameLocalDay(message.time, previous.time);
}

import type { CursorPage } from '@core/api/http/api.model';
import { isSameLocalDay } from '@core/util/time/local-day';
import type { SessionChatMessage } from './session-chat.model';

const GROUPING_MS = 40_000;
const CLOCKS_DIFFER_MS = 60_000;

/** The markup that a message may hold. */
const MESSAGE_TAGS = ['a', 'b', 'strong', 'ul', 'p', 'pv-tag'];

const ATTRIBUTE = String.raw`\s+[\w-]+=(?:"[^"]*"|'[^']*'|[^\s"'>]+)`;
const OTHER_BRACKET = new RegExp(String.raw`<(?!/?(?:${MESSAGE_TAGS.join('|')})(?:${ATTRIBUTE})*\s*/?>)`, 'gi');

/** A message goes out as HTML, where "x<y" would begin a tag and take the rest of the line with it. */
export function escapeOtherTags(html: string): string {
  return html.replace(OTHER_BRACKET, '&lt;');
}

/**
 * Adds what has arrived, each message once, with the oldest first. The history and the channel give the same message
 * different ids, so it is recognised by its uuid if it has one. Thousands may be held already, so only the new ones are
 * sorted.
 */
export function mergeMessages(
  held: readonly SessionChatMessage[],
  arrived: readonly SessionChatMessage[],
): SessionChatMessage[] {
  const fresh = new Map(arrived.map((message) => [keyOf(message), message]));
  for (const message of held) fresh.delete(keyOf(message));
  const added = [...fresh.values()].sort(byTime);
  const newestHeld = held.at(-1);
  const oldestAdded = added[0];
  const merged = held.concat(added);
  return newestHeld && oldestAdded && byTime(oldestAdded, newestHeld) < 0 ? merged.sort(byTime) : merged;
}

/**
 * Whether the newest page can be added to what is held. If not, some messages are missing in between, or some that are held
 * have been deleted. Which ones, it cannot tell for sure: messages bear the times of their senders' clocks, and the server
 * may go by its own.
 */
export function isContiguous(
  { results, next }: CursorPage<SessionChatMessage>,
  held: readonly SessionChatMessage[],
): boolean {
  const stored = new Set(results.map(keyOf));
  const [oldest] = results.toSorted(byTime);
  if (!next || !oldest) return held.every((message) => stored.has(keyOf(message)));
  const surelyCovered = Date.parse(oldest.time) + CLOCKS_DIFFER_MS;
  return (
    held.some((message) => keyOf(message) === keyOf(oldest)) &&
    held.every((message) => stored.has(keyOf(message)) || Date.parse(message.time) <= surelyCovered)
  );
}

function keyOf({ uuid, id }: SessionChatMessage): string | number {
  return uuid || id;
}

/**
 * Each server writes its times in a zone of its own, and the user's device in UTC, so their texts say nothing. No message
 * is older than any.
 */
export function timeOf(message: SessionChatMessage | undefined): number {
  return message ? Date.parse(message.time) : 0;
}

function byTime(a: SessionChatMessage, b: SessionChatMessage): number {
  return timeOf(a) - timeOf(b);
}

/** Any attendee can publish on the channel, so nothing about a message is taken on trust. */
export function isChatMessage(data: object): data is SessionChatMessage {
  const { uuid, message, time, author } = data as Record<string, unknown>;
  const { id, title, first_name, last_name, pronouns, app_picture, job_title, company } = (author ?? {}) as Record<
    string,
    unknown
  >;
  const shown = [title, first_name, last_name, pronouns, app_picture, job_title, company].map((text) => text ?? '');
  return (
    [uuid, message, time, ...shown].every((text) => typeof text === 'string') &&
    typeof id === 'number' &&
    !Number.isNaN(Date.parse(time as string))
  );
}

export function isSubsequent(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return (
    !!previous &&
    previous.author?.id === message.author?.id &&
    Date.parse(message.time) - Date.parse(previous.time) < GROUPING_MS
  );
}

export function isTimeBreak(message: SessionChatMessage, previous: SessionChatMessage | undefined): boolean {
  return !previous || !isSameLocalDay(message.time, previous.time);
}

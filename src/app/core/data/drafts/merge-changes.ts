import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { mergeLines } from './merge-lines';

const has = (list: readonly unknown[], item: unknown) => list.some((other) => isDeepEqual(other, item));

/** What was added here joins the list, and what was removed here leaves it. */
function mergeLists(mine: readonly unknown[], before: readonly unknown[], theirs: readonly unknown[]): unknown[] {
  const added = mine.filter((item) => !has(before, item) && !has(theirs, item));
  return [...theirs.filter((item) => !has(before, item) || has(mine, item)), ...added];
}

/** How two new texts become one. */
export type JoinTexts = (theirs: string, mine: string, field: string) => string;

export const joinParagraphs: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join('\n\n');

/** For fields of one line. */
export const joinInLine: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join(' / ');

export interface DraftVersions<Content> {
  content: Content;
  /** What was stored when the typing began. Absent for what is new. */
  base?: Content | undefined;
  /** What was last sent and has no answer. If the server has it, that is no change by another device. */
  sent?: Content | undefined;
}

/** Blanks around a text and the order of a list make no difference, since the server sees to both in its own way. */
function isSameStored(one: unknown, other: unknown): boolean {
  if (typeof one === 'string' && typeof other === 'string') return one.trim() === other.trim();
  if (!Array.isArray(one) || !Array.isArray(other)) return isDeepEqual(one, other);
  return one.length === other.length && one.every((item) => has(other, item));
}

/** Whether the server has what was sent from here. Another device may have written on in it since. */
function hasArrived(sent: unknown, base: unknown, stored: unknown): boolean {
  if (typeof sent !== 'string' || typeof stored !== 'string') return isSameStored(sent, stored);
  const words = sent.trim();
  const isWrittenOn = !!words && stored.includes(words) && !(typeof base === 'string' && base.includes(words));
  return isWrittenOn || isSameStored(sent, stored);
}

/** Puts what was changed here into a record that may have changed elsewhere since. */
export function mergeChanges<Content extends object>(
  { content, base, sent }: DraftVersions<Content>,
  stored: Content,
  join = joinParagraphs,
): DraftVersions<Content> & { hasClash: boolean } {
  const merged = { ...stored };
  let hasClash = false;
  let isAwaited = false;
  for (const name of Object.keys(content) as (keyof Content & string)[]) {
    const mine = content[name];
    const theirs = stored[name];
    const isFromHere = !!sent && hasArrived(sent[name], base?.[name], theirs);
    if (sent && !isFromHere && !isDeepEqual(sent[name], base?.[name])) isAwaited = true;
    const before = isFromHere ? sent[name] : base?.[name];
    if (isDeepEqual(mine, before) || isDeepEqual(mine, theirs)) continue;

    const isChangedElsewhere = !isSameStored(theirs, before);
    if (Array.isArray(mine) && Array.isArray(theirs)) {
      merged[name] = mergeLists(mine, Array.isArray(before) ? before : [], theirs) as typeof mine;
    } else if (isChangedElsewhere && typeof mine === 'string' && typeof theirs === 'string') {
      const joinLines = (their: string, own: string) => {
        const joined = join(their, own, name);
        hasClash ||= joined !== own;
        return joined;
      };
      merged[name] = mergeLines(mine, typeof before === 'string' ? before : '', theirs, joinLines) as typeof mine;
    } else {
      merged[name] = mine;
      hasClash ||= isChangedElsewhere;
    }
  }
  return { content: merged, sent: isAwaited ? sent : undefined, hasClash };
}

/** What was typed since `sent` was sent, in the record that the server has made of that. */
export function rebaseDraft<Content>(content: Content, sent: Content, stored: Content): Content {
  if (isDeepEqual(content, sent)) return stored;
  if (!isRecord(content) || !isRecord(sent) || !isRecord(stored)) return content;
  return mergeChanges({ content, base: sent }, stored, (_, mine) => mine).content;
}

/** Of two drafts for one field: the words of both stay, but only the newer choice. */
export function joinDrafts(newer: unknown, earlier: unknown, join = joinParagraphs): unknown {
  if (isRecord(newer) && isRecord(earlier)) return mergeChanges({ content: newer }, earlier, join).content;
  if (typeof newer !== 'string' || typeof earlier !== 'string') return newer;
  return mergeLines(newer, '', earlier, (theirs, mine) => join(theirs, mine, ''));
}

const isRecord = (content: unknown): content is object =>
  typeof content === 'object' && content !== null && !Array.isArray(content);

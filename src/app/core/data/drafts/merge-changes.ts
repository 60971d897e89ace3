import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { mergeLines } from './merge-lines';

const has = (list: readonly unknown[], item: unknown) => list.some((other) => isDeepEqual(other, item));

/** Applies the additions and removals made on this device to another device's version of the list. */
function mergeLists(mine: readonly unknown[], before: readonly unknown[], theirs: readonly unknown[]): unknown[] {
  const added = mine.filter((item) => !has(before, item) && !has(theirs, item));
  return [...theirs.filter((item) => !has(before, item) || has(mine, item)), ...added];
}

/** Combines two versions of a field's text that were changed independently. */
export type JoinTexts = (theirs: string, mine: string, field: string) => string;

export const joinParagraphs: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join('\n\n');

/** Joins the two versions in one line, for single-line fields. */
export const joinInLine: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join(' / ');

export interface DraftVersions<Content> {
  content: Content;
  /** The stored content when the user began to type. Absent for a new record. */
  base?: Content | undefined;
  /**
   * The content of the last request, kept until its response arrives. If the response is lost, but the server has
   * stored the content, `mergeChanges` recognises it as this device's own change.
   */
  sent?: Content | undefined;
}

/** Whether two values are equal, except for surrounding spaces and the order of a list, which the server may change. */
function isSameStored(one: unknown, other: unknown): boolean {
  if (typeof one === 'string' && typeof other === 'string') return one.trim() === other.trim();
  if (!Array.isArray(one) || !Array.isArray(other)) return isDeepEqual(one, other);
  return one.length === other.length && one.every((item) => has(other, item));
}

/** Whether the server has stored the sent text or value, even if another device has since extended the text. */
function hasArrived(sent: unknown, base: unknown, stored: unknown): boolean {
  if (typeof sent !== 'string' || typeof stored !== 'string') return isSameStored(sent, stored);
  const sentText = sent.trim();
  const isExtended = !!sentText && stored.includes(sentText) && !(typeof base === 'string' && base.includes(sentText));
  return isExtended || isSameStored(sent, stored);
}

/** Merges the changes made on this device into a record that other devices may have changed. */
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
    const isOwnChange = !!sent && hasArrived(sent[name], base?.[name], theirs);
    if (sent && !isOwnChange && !isDeepEqual(sent[name], base?.[name])) isAwaited = true;
    const before = isOwnChange ? sent[name] : base?.[name];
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

/** Returns `stored`, the server's version of the record, with the changes that the user typed after `sent` was sent. */
export function rebaseDraft<Content>(content: Content, sent: Content, stored: Content): Content {
  if (isDeepEqual(content, sent)) return stored;
  if (!isRecord(content) || !isRecord(sent) || !isRecord(stored)) return content;
  return mergeChanges({ content, base: sent }, stored, (_, mine) => mine).content;
}

/**
 * Combines two drafts of the same record. Joins their text. If another value differs, such as a date, keeps only the
 * newer value.
 */
export function joinDrafts(newer: unknown, earlier: unknown, join = joinParagraphs): unknown {
  if (isRecord(newer) && isRecord(earlier)) return mergeChanges({ content: newer }, earlier, join).content;
  if (typeof newer !== 'string' || typeof earlier !== 'string') return newer;
  return mergeLines(newer, '', earlier, (theirs, mine) => join(theirs, mine, ''));
}

const isRecord = (content: unknown): content is object =>
  typeof content === 'object' && content !== null && !Array.isArray(content);

import { isDeepEqual } from '../collections/is-deep-equal';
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

export interface Typed<Content> {
  content: Content;
  /** What was stored when the typing began. */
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

/** Whether another device has written on in what was sent from here. So the server has it, although no answer came. */
function isWrittenOn(sent: unknown, base: unknown, stored: unknown): boolean {
  if (typeof sent !== 'string' || typeof stored !== 'string') return false;
  const words = sent.trim();
  return !!words && stored.includes(words) && !(typeof base === 'string' && base.includes(words));
}

/** The fields that were changed here, each as it was before and as it is stored. */
function changedFields<Content extends object>({ content, base, sent }: Typed<Content>, stored: Content) {
  return (Object.keys(content) as (keyof Content & string)[])
    .map((name) => {
      const [mine, theirs] = [content[name], stored[name]];
      const isFromHere = !!sent && isSameStored(sent[name], theirs);
      const before = isFromHere || isWrittenOn(sent?.[name], base?.[name], theirs) ? sent?.[name] : base?.[name];
      return { name, mine, theirs, before, isChangedElsewhere: !isFromHere && !isDeepEqual(theirs, before) };
    })
    .filter(({ mine, theirs, before }) => !isDeepEqual(mine, before) && !isDeepEqual(mine, theirs));
}

/** Puts what was changed here into a record that may have changed elsewhere since. */
export function mergeChanges<Content extends object>(
  typed: Typed<Content>,
  stored: Content,
  join = joinParagraphs,
): Typed<Content> & { hasClash: boolean } {
  const content = { ...stored };
  let hasClash = false;
  for (const { name, mine, theirs, before, isChangedElsewhere } of changedFields(typed, stored)) {
    if (Array.isArray(mine) && Array.isArray(theirs)) {
      content[name] = mergeLists(mine, Array.isArray(before) ? before : [], theirs) as typeof mine;
    } else if (isChangedElsewhere && typeof mine === 'string' && typeof theirs === 'string') {
      const joinLines = (their: string, own: string) => {
        const joined = join(their, own, name);
        hasClash ||= joined !== own;
        return joined;
      };
      content[name] = mergeLines(mine, typeof before === 'string' ? before : '', theirs, joinLines) as typeof mine;
    } else {
      content[name] = mine;
      hasClash ||= isChangedElsewhere;
    }
  }
  return { content, sent: hasArrived(typed, stored) ? undefined : typed.sent, hasClash };
}

/** Whether the server has all that was changed in what was last sent. */
function hasArrived<Content extends object>({ base, sent }: Typed<Content>, stored: Content): boolean {
  if (!sent) return false;
  return (Object.keys(sent) as (keyof Content)[]).every((name) => {
    const [words, before, theirs] = [sent[name], base?.[name], stored[name]];
    return isDeepEqual(words, before) || isSameStored(words, theirs) || isWrittenOn(words, before, theirs);
  });
}

/** The fields that are still as they were sent, in the form in which the server has stored them. */
export function withStored<Content>(content: Content, sent: Content, stored: Content): Content {
  if (isDeepEqual(content, sent)) return stored;
  if (!isRecord(content) || !isRecord(sent) || !isRecord(stored)) return content;
  const fields = Object.entries(content).map(([name, value]: [string, unknown]): [string, unknown] => [
    name,
    isDeepEqual(value, Reflect.get(sent, name)) ? Reflect.get(stored, name) : value,
  ]);
  return Object.fromEntries(fields) as Content;
}

/** Of two drafts for one field: the words of both stay, but only the newer choice. */
export function joinDrafts(newer: unknown, earlier: unknown, join = joinParagraphs): unknown {
  if (isRecord(newer) && isRecord(earlier)) return mergeChanges({ content: newer }, earlier, join).content;
  if (typeof newer !== 'string' || typeof earlier !== 'string') return newer;
  return mergeLines(newer, '', earlier, (theirs, mine) => join(theirs, mine, ''));
}

const isRecord = (content: unknown): content is object =>
  typeof content === 'object' && content !== null && !Array.isArray(content);

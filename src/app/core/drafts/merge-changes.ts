import { isDeepEqual } from '../collections/is-deep-equal';

const has = (list: readonly unknown[], item: unknown) => list.some((other) => isDeepEqual(other, item));

/** What was added here joins the list, and what was removed here leaves it. */
function mergeLists(mine: readonly unknown[], before: readonly unknown[], theirs: readonly unknown[]): unknown[] {
  const added = mine.filter((item) => !has(before, item) && !has(theirs, item));
  return [...theirs.filter((item) => !has(before, item) || has(mine, item)), ...added];
}

/** What was changed here, in whole lines. The lines around it are in the other text as well, or were changed there. */
function changedLines(mine: string, before: string): string {
  const [lines, others] = [mine.split('\n'), before.split('\n')];
  const length = Math.min(lines.length, others.length);
  let [start, end] = [0, 0];
  while (start < length && lines[start] === others[start]) start++;
  while (end < length - start && lines.at(-1 - end) === others.at(-1 - end)) end++;
  return lines.slice(start, lines.length - end).join('\n');
}

/** How two new texts become one. It is given the whole of theirs, and the lines that were changed here. */
export type JoinTexts = (theirs: string, mine: string, field: string) => string;

export const joinParagraphs: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join('\n\n');

/** For fields of one line. */
export const joinInLine: JoinTexts = (theirs, mine) => [theirs, mine].filter(Boolean).join(' / ');

/** Puts what was changed here into a record that may have changed elsewhere since. Of two new texts, both stay. */
export function mergeChanges<Fields extends object>(
  typed: Fields,
  base: Fields | undefined,
  stored: Fields,
  join = joinParagraphs,
): { content: Fields; hasClash: boolean } {
  const content = { ...stored };
  let hasClash = false;
  for (const name of Object.keys(typed) as (keyof Fields)[]) {
    const [mine, before, theirs] = [typed[name], base?.[name], stored[name]];
    if (isDeepEqual(mine, before) || isDeepEqual(mine, theirs)) continue;
    if (Array.isArray(mine) && Array.isArray(theirs)) {
      content[name] = mergeLists(mine, Array.isArray(before) ? before : [], theirs) as typeof mine;
      continue;
    }
    const isChangedElsewhere = !isDeepEqual(theirs, before);
    if (isChangedElsewhere && typeof mine === 'string' && typeof theirs === 'string') {
      const changed = changedLines(mine, typeof before === 'string' ? before : '');
      // Theirs may have been sent from here, and only its answer was lost.
      const text = theirs && mine.includes(theirs) ? mine : join(theirs, changed, String(name));
      content[name] = text as typeof mine;
      hasClash ||= text !== mine;
    } else {
      content[name] = mine;
      hasClash ||= isChangedElsewhere;
    }
  }
  return { content, hasClash };
}

/** Of two drafts for one field: the words of both stay, but only the newer choice. */
export function joinDrafts(newer: unknown, earlier: unknown, join?: JoinTexts): unknown {
  if (typeof newer === 'string' && typeof earlier === 'string')
    return mergeChanges({ text: newer }, undefined, { text: earlier }, join).content.text;
  return isRecord(newer) && isRecord(earlier) ? mergeChanges(newer, undefined, earlier, join).content : newer;
}

const isRecord = (content: unknown): content is object =>
  typeof content === 'object' && content !== null && !Array.isArray(content);

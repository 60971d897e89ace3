import { isDeepEqual } from '../collections/is-deep-equal';

/** Puts what was changed here into a record that may have changed elsewhere since. Of two new texts, both stay. */
export function mergeChanges<Fields extends object>(
  typed: Fields,
  base: Fields | undefined,
  stored: Fields,
): { content: Fields; isMerged: boolean } {
  const content = { ...stored };
  let isMerged = false;
  for (const name of Object.keys(typed) as (keyof Fields)[]) {
    const [mine, before, theirs] = [typed[name], base?.[name], stored[name]];
    if (isDeepEqual(mine, before) || isDeepEqual(mine, theirs)) continue;
    const isChangedElsewhere = !isDeepEqual(theirs, before);
    isMerged ||= isChangedElsewhere;
    const areTexts = typeof mine === 'string' && typeof theirs === 'string';
    content[name] =
      isChangedElsewhere && areTexts ? ([theirs, mine].filter(Boolean).join('\n\n') as typeof mine) : mine;
  }
  return { content, isMerged };
}

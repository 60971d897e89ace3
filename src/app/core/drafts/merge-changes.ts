import { isDeepEqual } from '../collections/is-deep-equal';

/** Puts what was changed here into a record that may have changed elsewhere since. Of two new texts, both stay. */
export function mergeChanges<Fields extends object>(
  typed: Fields,
  base: Fields | undefined,
  stored: Fields,
): { content: Fields; hasClash: boolean } {
  const content = { ...stored };
  let hasClash = false;
  for (const name of Object.keys(typed) as (keyof Fields)[]) {
    const [mine, before, theirs] = [typed[name], base?.[name], stored[name]];
    if (isDeepEqual(mine, before) || isDeepEqual(mine, theirs)) continue;
    const isChangedElsewhere = !isDeepEqual(theirs, before);
    const texts = [theirs, mine].filter((text) => typeof text === 'string');
    const written = texts.filter(Boolean);
    content[name] = isChangedElsewhere && texts.length === 2 ? (written.join('\n\n') as typeof mine) : mine;
    hasClash ||= isChangedElsewhere && (texts.length < 2 || written.length === 2);
  }
  return { content, hasClash };
}

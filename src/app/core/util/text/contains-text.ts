import { latinDigits } from './latin-digits';
import { straightQuotes, withoutAccents } from './other-spellings';

const PLAIN = /^[\w\s]*$/;
/** Hyphens, direction marks, and the Arabic tatweel, which only stretches a word. */
const IGNORED_CHARACTERS = /[\p{Pd}\p{Cf}\u0640]/gu;

/**
 * Whether `text` contains every word of `search`, in any order and letter case, with or without accents and hyphens.
 * Always true for an empty search.
 */
export function containsText(text: string, search: string): boolean {
  const searched = toComparable(text);
  return toComparable(search)
    .split(/\s+/)
    .every((word) => searched.includes(word));
}

/** Normalises text, so that spellings that look or are typed alike become equal, such as "ＮＴＴ" and "NTT". */
function toComparable(text: string): string {
  if (PLAIN.test(text)) return text.toLowerCase();
  const plain = latinDigits(straightQuotes(text).normalize('NFKD')).toLowerCase();
  return withoutAccents(plain).replace(IGNORED_CHARACTERS, '');
}

import { latinDigits } from './latin-digits';
import { straightQuotes, withoutAccents } from './other-spellings';

const PLAIN = /^[\w\s]*$/;
/** Hyphens, marks of direction, and the line that draws Arabic words out. */
const BETWEEN_LETTERS = /[\p{Pd}\p{Cf}\u0640]/gu;

/**
 * Whether a text holds each word that was searched for, in any order and letter case, with or without accents and hyphens.
 * Nothing is in every text.
 */
export function containsText(text: string, wanted: string): boolean {
  const searched = comparable(text);
  return comparable(wanted)
    .split(/\s+/)
    .every((word) => searched.includes(word));
}

/** What looks the same, or is mostly typed the same, comes out the same: "ＮＴＴ" and "NTT", "ｿﾆｰ" and "ソニー" too. */
function comparable(text: string): string {
  if (PLAIN.test(text)) return text.toLowerCase();
  const plain = latinDigits(straightQuotes(text).normalize('NFKD')).toLowerCase();
  return withoutAccents(plain).replace(BETWEEN_LETTERS, '');
}

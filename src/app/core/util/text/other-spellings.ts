import { latinDigits } from './latin-digits';

/**
 * The accents of Latin, Greek, Cyrillic and Arabic letters. In other scripts, combining characters are letters, so they
 * stay.
 */
const ACCENTS = /[\u0300-\u036f\u064b-\u065f\u0670]/g;
/**
 * Replacements for letters that Unicode doesn't split into a letter and an accent, and for Arabic letters that most
 * people use interchangeably.
 */
const LETTER_REPLACEMENTS: Partial<Record<string, string>> = {
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  þ: 'th',
  ı: 'i',
  ß: 'ss',
  ς: 'σ',
  æ: 'ae',
  œ: 'oe',
  ة: 'ه',
  ى: 'ي',
};
const LETTERS = new RegExp(`[${Object.keys(LETTER_REPLACEMENTS).join('')}]`, 'gi');

export function withoutAccents(text: string): string {
  return text
    .normalize('NFD')
    .replace(ACCENTS, '')
    .replace(LETTERS, (letter) => LETTER_REPLACEMENTS[letter.toLowerCase()] ?? letter);
}

/** Replaces curly quotes, which phones type. */
export function straightQuotes(text: string): string {
  return text.replace(/[‘’ʼ´`]/g, "'").replace(/[“”]/g, '"');
}

/**
 * Returns the spellings in which the typed text may be stored, the likeliest first. At most five, because each causes a
 * request, and many users may search simultaneously.
 */
export function spellingsOf(typed: string): string[] {
  const plain = straightQuotes(typed.normalize('NFC')).replace(/\s+/g, ' ').trim();
  return [
    ...new Set([
      plain,
      plain.replaceAll("'", '’'),
      ...splitNames(plain),
      plain.normalize('NFD'),
      withoutAccents(plain).normalize('NFC'),
      latinDigits(plain.normalize('NFKC')),
      ...arabicSpellingsOf(plain),
    ]),
  ].slice(0, 5);
}

/**
 * Returns the spellings with and without the hamza of a name's first letter, which most people omit, and with the final
 * letters that they confuse, as in "نورة" and "نوره".
 */
function arabicSpellingsOf(plain: string): string[] {
  const ends = [
    plain,
    plain.replace(/[هة](?!\p{L})/gu, (end) => (end === 'ه' ? 'ة' : 'ه')),
    plain.replace(/[يى](?!\p{L})/gu, (end) => (end === 'ي' ? 'ى' : 'ي')),
  ];
  return ['ا', 'أ', 'إ', 'آ'].flatMap((alef) =>
    ends.map((text) => text.replace(/(?<=(?<!\p{L})(?:ال)?)ا(?!ل)/gu, alef)),
  );
}

const WHOLE_NAME = /^[\p{scx=Han}\p{scx=Hang}\p{scx=Kana}]{2,5}$/u;

/** Splits Chinese, Japanese and Korean names, which are typed without a space, but stored in two fields. */
function splitNames(plain: string): string[] {
  if (!WHOLE_NAME.test(plain)) return [];
  const lengths = plain.length > 3 ? [2, 1, 3] : [1, 2];
  return lengths
    .filter((length) => length < plain.length)
    .map((length) => `${plain.slice(0, length)} ${plain.slice(length)}`);
}

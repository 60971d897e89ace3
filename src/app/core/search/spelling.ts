import { latinDigits } from './latin-digits';

/** Letters that are no others with an accent, and Arabic ones that most people write alike. */
const PLAIN: Partial<Record<string, string>> = {
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ı: 'i',
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ة: 'ه',
  ى: 'ي',
};

/** Phones type curly quotes and add blanks, and an accent may be a sign of its own: what looks the same is the same. */
function plainSpelling(text: string): string {
  return text
    .normalize('NFC')
    .replace(/[‘’ʼ´`]/g, "'")
    .replace(/[“”]/g, '"')
    .replace(/\s+/g, ' ')
    .trim();
}

/**
 * Whether a text holds each word that was searched for, in any order and letter case, with or without accents and hyphens.
 * Nothing is in every text.
 */
export function holdsText(text: string, wanted: string): boolean {
  const searched = withoutAccents(text);
  return withoutAccents(wanted)
    .split(' ')
    .every((word) => searched.includes(word));
}

/** Those of Latin, Greek, Cyrillic and Arabic letters. In other scripts, such signs are letters. */
const dropAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f\u064b-\u065f\u0670]/g, '');

/** And without hyphens. Also, Japanese texts mix "ＮＴＴ" and "NTT", "ｿﾆｰ" and "ソニー". */
function withoutAccents(text: string): string {
  return dropAccents(latinDigits(plainSpelling(text).normalize('NFKC')))
    .toLowerCase()
    .replace(/\p{Pd}/gu, '')
    .replace(/[øłđıßæœةى]/g, (letter) => PLAIN[letter] ?? letter);
}

/** Most people leave the hamza of a name's first letter out, and write the last letter of "نورة" as "ه". */
function arabicSpellingsOf(plain: string): string[] {
  const ends = [plain, plain.replace(/ه(?!\p{L})/gu, 'ة'), plain.replace(/ي(?!\p{L})/gu, 'ى')];
  return ['ا', 'أ', 'إ', 'آ'].flatMap((alef) => ends.map((text) => text.replace(/(?<!\p{L})ا(?!ل)/gu, alef)));
}

/** How a text that was typed may be stored, the likeliest first. Each is a request, in a hall that searches together. */
export function spellingsOf(typed: string): string[] {
  const plain = plainSpelling(typed);
  return [
    ...new Set([
      plain,
      plain.replaceAll("'", '’'),
      plain.normalize('NFD'),
      dropAccents(plain),
      latinDigits(plain),
      ...namesApart(plain),
      ...arabicSpellingsOf(plain),
    ]),
  ].slice(0, 5);
}

const WHOLE_NAME = /^[\p{scx=Han}\p{scx=Hang}\p{scx=Kana}]{2,5}$/u;

/** Chinese, Japanese and Korean names are typed without a blank, and stored in two fields. */
function namesApart(plain: string): string[] {
  if (!WHOLE_NAME.test(plain)) return [];
  const lengths = plain.length > 3 ? [2, 1, 3] : [1, 2];
  return lengths
    .filter((length) => length < plain.length)
    .map((length) => `${plain.slice(0, length)} ${plain.slice(length)}`);
}

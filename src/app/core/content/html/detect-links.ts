import { tokenize } from 'linkifyjs';
import { attendeeLink } from '../links/safe-url';

export interface TextPiece {
  text: string;
  href?: string;
  /** Set for phone numbers, whose groups of digits would otherwise appear in reverse order in Arabic text. */
  dir?: 'ltr';
}

// Matches letters of scripts in which text often follows a URL without a space, such as Chinese. Uses `sc`, because
// `scx` also matches the middle dot in Catalan "col·lecció", and varies between browsers.
const LETTER = String.raw`[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}ー]`;
const PUNCTUATION = '[\u3001-\u3003\u3008-\u303f\uff01-\uff0f\uff1a-\uff20\uff3b-\uff65\u060c\u061b\u061f\u06d4\u0964]';
/**
 * Finds where a URL starts or ends if `linkifyjs` doesn't notice: at non-Latin punctuation, at a closing quotation mark
 * whose opening mark is before the URL, and at a `LETTER` that isn't part of the path. `{0,999}` limits how far the
 * lookbehinds reach, because long text without spaces would otherwise freeze the page.
 */
const LINK_BOUNDARIES = new RegExp(
  [
    `(?=${LETTER})(?<=\\w\\.[!-~]*[a-z\\d])(?!${LETTER}+[-./_?=&%#]\\w)`,
    `(?<=${LETTER})(?=https?://)`,
    `(?<=${LETTER})(?=[\\w.+-]+[@.]\\w)(?<!\\w/${LETTER}\\S{0,999})`,
    `(?=${PUNCTUATION})`,
    `(?<![…»“”’])(?=[…»“”’]+[.,;:!?)]*(?:\\s|$|${LETTER}|${PUNCTUATION}))(?<!//\\S{0,999}[„“«‘][^\\s„“«‘]{0,999})`,
  ].join('|'),
  'iu',
);
/**
 * Allows at most two characters between digits, so that two numbers with " - " between them stay separate. Ignores
 * parts of longer numbers, such as an IBAN.
 */
const PHONE_NUMBER = /((?:(?<!\w)\+|(?<![\w+][ -]?)0)\d(?:[ ()-]{0,2}\d){6,}(?!\d))/;

/**
 * Splits text at its phone numbers, and sets their `dir`. Doesn't insert Unicode direction characters, because they
 * would be copied with the number, which other apps would then reject.
 */
export function detectPhoneNumbers(text: string | null): TextPiece[] {
  return (text ?? '')
    .split(PHONE_NUMBER)
    .map((piece, index): TextPiece => (index % 2 ? { text: piece, dir: 'ltr' } : { text: piece }))
    .filter((piece) => piece.text);
}

/** Splits plain text into links, phone numbers and the text between them. */
export function detectLinks(text: string): TextPiece[] {
  return text
    .split(LINK_BOUNDARIES)
    .flatMap((part) => tokenize(part))
    .flatMap((token) => {
      const href = token.isLink ? attendeeLink(token.toHref('https')) : '';
      return href ? [{ text: token.toString(), href }] : detectPhoneNumbers(token.toString());
    });
}

/**
 * Turns URLs and e-mail addresses in text nodes into links. Keeps mentions and existing links. If the text editor has
 * created a link that also includes text after the URL, only the URL remains a link.
 */
export function linkTextNodes(parent: ParentNode): void {
  for (const node of [...parent.childNodes]) {
    if (node instanceof Text || isLinkTooLong(node))
      node.replaceWith(...detectLinks(node.textContent ?? '').map(toNode));
    else if (node instanceof Element && !node.matches('a, pv-tag')) linkTextNodes(node);
  }
}

/**
 * Isolates the phone numbers in an organiser's Arabic text, including its links, so that their digit groups stay in
 * order.
 */
export function isolatePhoneNumbers(parent: ParentNode): void {
  for (const node of [...parent.childNodes]) {
    // Skips each `textarea`, because it would lose its text if it contained an element.
    if (node instanceof HTMLElement && !node.matches('textarea')) isolatePhoneNumbers(node);
    else if (node instanceof Text) node.replaceWith(...detectPhoneNumbers(node.data).map(toNode));
  }
}

/** Whether the text editor has created a link that also includes text after the URL. */
function isLinkTooLong(link: Node): boolean {
  if (!(link instanceof HTMLAnchorElement)) return false;
  const text = link.textContent;
  return link.getAttribute('href') === attendeeLink(text) && LINK_BOUNDARIES.test(text);
}

function toNode({ text, href, dir }: TextPiece): Node | string {
  // Uses `bdi` instead of `span`, because an organiser's style sheet may have rules for `span`.
  if (dir) return Object.assign(document.createElement('bdi'), { dir, textContent: text });
  return href ? Object.assign(document.createElement('a'), { href, rel: 'noopener', textContent: text }) : text;
}

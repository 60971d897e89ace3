import { tokenize } from 'linkifyjs';
import { attendeeLink } from '../links/safe-url';

/** A stretch of text as it was typed, and where it leads if it is an address. */
export interface TextPiece {
  text: string;
  href?: string;
  /** A phone number, whose groups would run backwards among Arabic words. */
  dir?: 'ltr';
}

// Not by `scx`, which takes in the dot of "col·lecció", and differs from browser to browser.
const LETTER = String.raw`[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}ー]`;
const PUNCTUATION = '[\u3001-\u3003\u3008-\u303f\uff01-\uff0f\uff1a-\uff20\uff3b-\uff65\u060c\u061b\u061f\u06d4\u0964]';
/**
 * Where an address ends for its readers, but not for `linkifyjs`: at the punctuation of other scripts, at quotation
 * marks that it does not open, and at letters of scripts that set no blank between words, or before their endings.
 * Letters within a path are left alone. Each look back has an end: a long text without blanks would stop the page.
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
 * Its groups stand a single sign apart, unlike the two ends of a range. It is no part of a longer one, such as an IBAN.
 */
const PHONE_NUMBER = /((?:(?<!\w)\+|(?<![\w+][ -]?)0)\d(?:[ ()-]{0,2}\d){6,}(?!\d))/;

/** Marks in the text itself would be copied with the number, and other apps refuse them. */
export function detectPhoneNumbers(text: string | null): TextPiece[] {
  return (text ?? '')
    .split(PHONE_NUMBER)
    .map((piece, index): TextPiece => (index % 2 ? { text: piece, dir: 'ltr' } : { text: piece }))
    .filter((piece) => piece.text);
}

/** Cuts plain text into words and the web and e-mail addresses among them. */
export function detectLinks(text: string): TextPiece[] {
  return text
    .split(LINK_BOUNDARIES)
    .flatMap((part) => tokenize(part))
    .flatMap((token) => {
      const href = token.isLink ? attendeeLink(token.toHref('https')) : '';
      return href ? [{ text: token.toString(), href }] : detectPhoneNumbers(token.toString());
    });
}

/** Turns the addresses in text nodes into anchors, leaving links and mentions alone. */
export function linkTextNodes(parent: ParentNode): void {
  for (const node of [...parent.childNodes]) {
    if (node instanceof Text || isLinkTooLong(node))
      node.replaceWith(...detectLinks(node.textContent ?? '').map(toNode));
    else if (node instanceof Element && !node.matches('a, pv-tag')) linkTextNodes(node);
  }
}

/** Keeps the phone numbers in an organiser's Arabic text in order, also those that are links. */
export function isolatePhoneNumbers(parent: ParentNode): void {
  for (const node of [...parent.childNodes]) {
    // A field's own text would be lost with an element in it.
    if (node instanceof HTMLElement && !node.matches('textarea')) isolatePhoneNumbers(node);
    else if (node instanceof Text) node.replaceWith(...detectPhoneNumbers(node.data).map(toNode));
  }
}

/** The editor links a typed address with whatever follows it. */
function isLinkTooLong(link: Node): boolean {
  if (!(link instanceof HTMLAnchorElement)) return false;
  const text = link.textContent;
  return link.getAttribute('href') === attendeeLink(text) && LINK_BOUNDARIES.test(text);
}

function toNode({ text, href, dir }: TextPiece): Node | string {
  // Not a span, for which an organiser may have rules.
  if (dir) return Object.assign(document.createElement('bdi'), { dir, textContent: text });
  return href ? Object.assign(document.createElement('a'), { href, rel: 'noopener', textContent: text }) : text;
}

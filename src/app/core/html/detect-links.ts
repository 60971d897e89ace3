import { tokenize } from 'linkifyjs';
import { attendeeLink } from '../links/safe-url';

/** A stretch of text as it was typed, and where it leads if it is an address. */
export interface TextPiece {
  text: string;
  href?: string;
}

/** Cuts plain text into words and the web and e-mail addresses among them. */
export function detectLinks(text: string): TextPiece[] {
  return tokenize(text).map((token) => {
    const href = token.isLink ? attendeeLink(token.toHref('https')) : '';
    return href ? { text: token.toString(), href } : { text: token.toString() };
  });
}

/** Turns the addresses in text nodes into anchors, leaving links and mentions alone. */
export function linkTextNodes(parent: ParentNode): void {
  for (const node of [...parent.childNodes]) {
    if (node instanceof Text) node.replaceWith(...detectLinks(node.data).map(toNode));
    else if (node instanceof Element && !node.matches('a, pv-tag')) linkTextNodes(node);
  }
}

function toNode({ text, href }: TextPiece): Node | string {
  return href ? Object.assign(document.createElement('a'), { href, rel: 'noopener', textContent: text }) : text;
}

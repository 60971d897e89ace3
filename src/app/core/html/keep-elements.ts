/** Whatever a browser starts on a line of its own. */
export const BLOCKS =
  'address, article, aside, blockquote, caption, center, dd, details, dialog, dir, div, dl, dt, fieldset, figcaption, figure, ' +
  'footer, form, h1, h2, h3, h4, h5, h6, header, hgroup, hr, legend, li, listing, main, menu, nav, ol, optgroup, option, p, ' +
  'pre, search, section, summary, table, tbody, td, tfoot, th, thead, tr, ul';

/**
 * Puts the content of each element that the selector does not match in its place. The content of a block becomes
 * paragraphs, so that no words run together.
 */
export function keepElements(parent: ParentNode, selector: string): void {
  // From the inside out, since what a block becomes depends on what it holds by then.
  for (const element of [...parent.querySelectorAll(`:not(${selector})`)].reverse()) {
    element.replaceWith(...(element.matches(BLOCKS) ? paragraphsOf(element) : element.childNodes));
  }
}

function paragraphsOf(block: Element): (Node | string)[] {
  const parts: Element[] = [];
  let paragraph: Element | undefined;
  for (const node of [...block.childNodes]) {
    if (node instanceof Element && node.matches(BLOCKS)) {
      parts.push(node);
      paragraph = undefined;
    } else if (paragraph) {
      paragraph.append(node);
    } else if (!(node instanceof Text) || node.data.trim()) {
      paragraph = document.createElement('p');
      paragraph.append(node);
      parts.push(paragraph);
    }
  }
  return parts.length > 0 ? parts : [' '];
}

export const BLOCKS =
  'address, article, aside, blockquote, caption, center, dd, div, dl, dt, figcaption, figure, footer, h1, h2, h3, h4, h5, ' +
  'h6, header, hr, li, main, nav, ol, p, pre, section, table, tbody, td, tfoot, th, thead, tr, ul';

/** Elements that the selector leaves out give way to their content, a block to paragraphs, so that no words run together. */
export function keepElements(parent: ParentNode, selector: string): void {
  // From the inside out: a block must know what its content has become.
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

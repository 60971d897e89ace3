/** The elements that browsers start on a new line. */
export const BLOCK_ELEMENTS =
  'address, article, aside, blockquote, caption, center, dd, details, dialog, dir, div, dl, dt, fieldset, figcaption, figure, ' +
  'footer, form, h1, h2, h3, h4, h5, h6, header, hgroup, hr, legend, li, listing, main, menu, nav, ol, optgroup, option, p, ' +
  'pre, search, section, summary, table, tbody, td, tfoot, th, thead, tr, ul';

/**
 * Browsers crash on elements nested thousands of levels deep, such as unclosed links. No real text needs more levels
 * than this.
 */
const MAX_DEPTH = 200;

/** Where the content of an element is inserted. */
interface Place {
  parent: Node;
  depth: number;
  /** A space that replaces a removed block until its content is inserted, so that the words around it stay separate. */
  blank?: Text;
  /** The paragraph that contains the text of a removed block. */
  paragraph?: Node | undefined;
}

/**
 * Replaces each element that doesn't match the selector with its content. The content of a removed block element
 * becomes paragraphs, so that words don't run together.
 */
export function unwrapElementsExcept(markup: DocumentFragment, selector: string): void {
  // Creates all new nodes in the markup's own document, where browsers don't load images.
  const ownerDocument = markup.ownerDocument;
  const result = ownerDocument.createDocumentFragment();
  const places = new Map<Node | null, Place>([[markup, { parent: result, depth: 0 }]]);
  const put = (node: Node, place: Place, asBlock: boolean) => {
    place.blank?.remove();
    if (asBlock) place.paragraph = undefined;
    else if (place.blank) place.paragraph ??= place.parent.appendChild(ownerDocument.createElement('p'));
    (place.paragraph ?? place.parent).appendChild(node);
  };

  // Copies each node once. With thousands of nested elements, moving each node out of one element after another could
  // freeze the page for seconds.
  const walker = ownerDocument.createTreeWalker(markup);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const place = places.get(node.parentNode);
    if (!place) continue;
    if (!(node instanceof Element)) {
      if (!place.blank || place.paragraph || node.nodeValue?.trim()) put(node.cloneNode(), place, false);
    } else if (place.depth < MAX_DEPTH && node.matches(selector)) {
      const copy = node.cloneNode();
      put(copy, place, node.matches(BLOCK_ELEMENTS));
      places.set(node, { parent: copy, depth: place.depth + 1 });
    } else if (node.matches(BLOCK_ELEMENTS)) {
      const blank = ownerDocument.createTextNode(' ');
      put(blank, place, true);
      places.set(node, { parent: place.parent, depth: place.depth, blank });
    } else {
      places.set(node, place);
    }
  }
  markup.replaceChildren(result);
}

/** The elements that browsers start on a new line. */
export const BLOCK_ELEMENTS =
  'address, article, aside, blockquote, caption, center, dd, details, dialog, dir, div, dl, dt, fieldset, figcaption, figure, ' +
  'footer, form, h1, h2, h3, h4, h5, h6, header, hgroup, hr, legend, li, listing, main, menu, nav, ol, optgroup, option, p, ' +
  'pre, search, section, summary, table, tbody, td, tfoot, th, thead, tr, ul';

/** Browsers crash on elements nested some thousand levels deep, as unclosed links are. No real text needs this many. */
const MAX_DEPTH = 200;

/** Where the content of an element goes. */
interface Place {
  parent: Node;
  depth: number;
  /** Stands for a block of which nothing is shown yet, so that the words around it do not run together. */
  blank?: Text;
  /** The paragraph in which such a block's words go on. */
  paragraph?: Node | undefined;
}

/**
 * Replaces each element that doesn't match the selector with its content. The content of a block becomes paragraphs, so
 * that words don't run together.
 */
export function unwrapElementsExcept(markup: DocumentFragment, selector: string): void {
  // In the markup's own document, where pictures that will not be shown are not fetched either.
  const ownerDocument = markup.ownerDocument;
  const kept = ownerDocument.createDocumentFragment();
  const places = new Map<Node | null, Place>([[markup, { parent: kept, depth: 0 }]]);
  const put = (node: Node, place: Place, asBlock: boolean) => {
    place.blank?.remove();
    if (asBlock) place.paragraph = undefined;
    else if (place.blank) place.paragraph ??= place.parent.appendChild(ownerDocument.createElement('p'));
    (place.paragraph ?? place.parent).appendChild(node);
  };

  // Each node is copied once. If nodes moved out of one element after another, a short text of nested elements could
  // hold the page for seconds.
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
  markup.replaceChildren(kept);
}

import { linkTextNodes } from './detect-links';
import { sanitiseToFragment, type HtmlAuthor } from './sanitise-html';
import { unwrapElementsExcept } from './unwrap-elements';

/**
 * Sanitises an attendee's markup, and turns its URLs into links. Keeps only elements that match the selector
 * `elements`.
 */
export function sanitiseAttendeeHtml(
  html: string | null | undefined,
  elements: string,
  author: HtmlAuthor = 'attendee',
): DocumentFragment {
  const fragment = sanitiseToFragment(html, author);
  unwrapElementsExcept(fragment, elements);
  // Adds a line break to empty paragraphs. The text editor uses them as blank lines, but browsers would collapse them.
  for (const blank of fragment.querySelectorAll('p:empty:not(:last-child)')) blank.append(document.createElement('br'));
  linkTextNodes(fragment);
  return fragment;
}

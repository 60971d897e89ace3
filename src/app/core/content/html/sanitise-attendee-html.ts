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
  // The editor writes a blank line as an empty paragraph, which browsers would collapse.
  for (const blank of fragment.querySelectorAll('p:empty:not(:last-child)')) blank.append(document.createElement('br'));
  linkTextNodes(fragment);
  return fragment;
}

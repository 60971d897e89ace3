import { linkTextNodes } from './detect-links';
import { sanitiseToFragment, type HtmlAuthor } from './sanitise-html';
import { unwrapElementsExcept } from './unwrap-elements';

/**
 * What an attendee wrote, ready to be shown: cleaned, and with its addresses linked. `elements` is a selector that
 * narrows it further.
 */
export function sanitiseAttendeeHtml(
  html: string | null | undefined,
  elements: string,
  author: HtmlAuthor = 'attendee',
): DocumentFragment {
  const fragment = sanitiseToFragment(html, author);
  unwrapElementsExcept(fragment, elements);
  // The editor writes a blank line as an empty paragraph, which a browser would fold away.
  for (const blank of fragment.querySelectorAll('p:empty:not(:last-child)')) blank.append(document.createElement('br'));
  linkTextNodes(fragment);
  return fragment;
}

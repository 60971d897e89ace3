import { sanitiseToFragment, serialise } from '@core/html/sanitise-html';

export const SET_APART = 'pv-set-apart';

const WRITABLE = ':is(p, div, span, br, b, strong, i, em, u, s, strike, ol, ul, li, a, pv-tag):not([style], [align])';

/**
 * Wraps the blocks that hold more than the editor can write, such as an organiser's headings and pictures. The editor
 * leaves them as they are, and offers only the text around them.
 */
export function setApart(html: string | null): string {
  const fragment = sanitiseToFragment(html, 'organiser');
  for (const block of [...fragment.children]) {
    if ([block, ...block.querySelectorAll('*')].every((element) => element.matches(WRITABLE))) continue;
    const wrapper = document.createElement(SET_APART);
    block.replaceWith(wrapper);
    wrapper.append(block);
  }
  // The caret needs a place after them.
  if (fragment.lastElementChild?.localName === SET_APART) fragment.append(document.createElement('p'));
  return serialise(fragment);
}

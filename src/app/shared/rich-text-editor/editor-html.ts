import { sanitiseToFragment, serialise, removeNonBoldTags } from '@core/content/html/sanitise-html';

export const READ_ONLY_BLOCK = 'pv-set-apart';

const PRESERVED = ['align', 'class', 'dir', 'style'];
/**
 * The attributes' names while the editor holds the text. By these, they are neither drawn nor pasted in from elsewhere.
 */
export const PRESERVED_ATTRIBUTES = PRESERVED.map((name) => `data-look-${name}`);
const PRESERVED_PREFIX = new RegExp(` data-look-(?=(?:${PRESERVED.join('|')})=")`, 'g');

const WRITABLE =
  ':is(p, span), :is(div, br, b, strong, i, em, u, s, strike, ol, ul, li, a, pv-tag):not([style], [align])';

/**
 * Wraps the blocks that hold more than the editor can write, such as an organiser's headings and pictures. The editor
 * leaves them as they are, and offers only the text around them. Colours and the like stay with their words.
 */
export function toEditorHtml(html: string | null): string {
  const fragment = sanitiseToFragment(removeNonBoldTags(html), 'organiser');
  for (const block of [...fragment.children]) {
    const elements = [block, ...block.querySelectorAll('*')];
    if (elements.every((element) => element.matches(WRITABLE))) {
      elements.filter((element) => element.matches('p, span')).forEach(preserveAttributes);
      continue;
    }
    const wrapper = document.createElement(READ_ONLY_BLOCK);
    block.replaceWith(wrapper);
    wrapper.append(block);
  }
  // The caret needs a place after them.
  if (fragment.lastElementChild?.localName === READ_ONLY_BLOCK) fragment.append(document.createElement('p'));
  return serialise(fragment);
}

function preserveAttributes(element: Element): void {
  PRESERVED.forEach((name, at) => {
    const value = element.getAttribute(name);
    if (value !== null) element.setAttribute(PRESERVED_ATTRIBUTES[at] ?? name, value);
    element.removeAttribute(name);
  });
}

/** The editor's text as it is saved. */
export function fromEditorHtml(html: string): string {
  return html.replace(PRESERVED_PREFIX, ' ');
}

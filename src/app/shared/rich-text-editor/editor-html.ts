import { sanitiseToFragment, serialise, removeNonBoldTags } from '@core/content/html/sanitise-html';

export const READ_ONLY_BLOCK = 'pv-set-apart';

const ORIGINAL_ATTRIBUTES = ['align', 'class', 'dir', 'style'];
/**
 * Inside the editor, the `ORIGINAL_ATTRIBUTES` have these names, so that they have no effect there. Pasted HTML still
 * has the original names, which the editor doesn't know, so the styles of pasted text are dropped.
 */
export const PRESERVED_ATTRIBUTES = ORIGINAL_ATTRIBUTES.map((name) => `data-look-${name}`);
const PRESERVED_PREFIX = new RegExp(` data-look-(?=(?:${ORIGINAL_ATTRIBUTES.join('|')})=")`, 'g');

const WRITABLE =
  ':is(p, span), :is(div, br, b, strong, i, em, u, s, strike, ol, ul, li, a, pv-tag):not([style], [align])';

/**
 * Wraps blocks that contain more than the editor supports, such as an organiser's headings and images. The editor
 * treats the wrapped blocks as read-only, so the user can edit only the text around them. The other blocks keep their
 * styles, such as colours.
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
  // Adds a paragraph, so that the user can place the caret after a read-only block at the end.
  if (fragment.lastElementChild?.localName === READ_ONLY_BLOCK) fragment.append(document.createElement('p'));
  return serialise(fragment);
}

function preserveAttributes(element: Element): void {
  ORIGINAL_ATTRIBUTES.forEach((name, index) => {
    const value = element.getAttribute(name);
    if (value !== null) element.setAttribute(PRESERVED_ATTRIBUTES[index] ?? name, value);
    element.removeAttribute(name);
  });
}

/** Restores the original names of the preserved attributes, so that the HTML can be saved. */
export function fromEditorHtml(html: string): string {
  return html.replace(PRESERVED_PREFIX, ' ');
}

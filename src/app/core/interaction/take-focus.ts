import { mayTakeFocus } from './may-take-focus';

/**
 * Focuses any element, even one without a `tabindex`. Returns whether the element now has the focus. A hidden element
 * can't get it.
 */
export function takeFocus(element: Element): boolean {
  if (!(element instanceof HTMLElement) || !mayTakeFocus()) return false;
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1;
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  }
  element.focus({ preventScroll: true });
  return element.matches(':focus');
}

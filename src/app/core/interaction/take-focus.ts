import { mayTakeFocus } from './may-take-focus';

/** Gives the focus to any element, be it one that Tab passes by. Returns whether it took it, as a hidden one does not. */
export function takeFocus(element: Element): boolean {
  if (!(element instanceof HTMLElement) || !mayTakeFocus()) return false;
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1;
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  }
  element.focus({ preventScroll: true });
  return element.matches(':focus');
}

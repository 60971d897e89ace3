import { TEXT_FIELDS } from './is-keyboard-in-use';

/**
 * Scrolls to an element, but keeps the focused text field visible. On a short screen, such as a phone in landscape
 * mode, the bar that contains the field scrolls with the page.
 */
export function scrollWithoutHidingField(target: Element, behavior: ScrollBehavior = 'auto'): void {
  const active = document.activeElement;
  const field = active?.matches(TEXT_FIELDS) ? active : undefined;
  target.scrollIntoView({ behavior: field ? 'instant' : behavior });
  field?.scrollIntoView({ block: 'nearest', behavior: 'instant' });
}

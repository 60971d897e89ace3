import { TEXT_FIELDS } from './is-keyboard-in-use';

/**
 * Scrolls to an element, but keeps the field visible in which the user is typing. On a low screen, the bars with such
 * fields scroll, too.
 */
export function scrollWithoutHidingField(target: Element, behavior: ScrollBehavior = 'auto'): void {
  const active = document.activeElement;
  const field = active?.matches(TEXT_FIELDS) ? active : undefined;
  target.scrollIntoView({ behavior: field ? 'instant' : behavior });
  field?.scrollIntoView({ block: 'nearest', behavior: 'instant' });
}

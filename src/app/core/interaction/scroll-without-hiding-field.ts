import { TEXT_FIELDS } from './is-keyboard-in-use';

/** On a low screen, the bars scroll too. The field in which the user is typing must stay visible. */
export function scrollWithoutHidingField(target: Element, behavior: ScrollBehavior = 'auto'): void {
  const active = document.activeElement;
  const field = active?.matches(TEXT_FIELDS) ? active : undefined;
  target.scrollIntoView({ behavior: field ? 'instant' : behavior });
  field?.scrollIntoView({ block: 'nearest', behavior: 'instant' });
}

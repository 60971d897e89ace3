import { TEXT_ENTRY } from './keyboard-is-taken';

/** On a low screen the bars scroll too. They must not take along the field in which somebody types. */
export function scrollBesideField(target: Element, behavior: ScrollBehavior = 'auto'): void {
  const active = document.activeElement;
  const field = active?.matches(TEXT_ENTRY) ? active : undefined;
  target.scrollIntoView({ behavior: field ? 'instant' : behavior });
  field?.scrollIntoView({ block: 'nearest', behavior: 'instant' });
}

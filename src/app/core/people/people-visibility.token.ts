import { inject, InjectionToken, signal, type Signal } from '@angular/core';
import type { PeopleVisibility } from './people-visibility.model';

/** The open event's visibility rules; absent until they have been fetched. Supplied by the people feature. */
export const PEOPLE_VISIBILITY = new InjectionToken<Signal<PeopleVisibility | undefined>>('PEOPLE_VISIBILITY', {
  factory: () => signal(undefined),
});

/** Tells what may be drawn of a person's picture and initials: everything until the rules have arrived. */
export function injectIsDrawn(): (part: keyof PeopleVisibility) => boolean {
  const visibility = inject(PEOPLE_VISIBILITY);
  return (part) => visibility()?.[part] ?? !visibility();
}

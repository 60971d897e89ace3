import { inject, InjectionToken, signal, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { AuthenticationSelectors } from '../authentication/authentication.selectors';
import type { PeopleVisibility } from './people-visibility.model';
import type { PersonIdentity } from './person-inline.model';

/** The open event's visibility rules; absent until they have been fetched. Supplied by the people feature. */
export const PEOPLE_VISIBILITY = new InjectionToken<Signal<PeopleVisibility | undefined>>('PEOPLE_VISIBILITY', {
  factory: () => signal(undefined),
});

const ME = new InjectionToken('The logged-in user', {
  factory: () => inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson),
});

/**
 * Returns a function that checks whether a profile field, such as the picture, may be shown. All fields are visible
 * until the event's rules have loaded. Users always see all fields of their own profile.
 */
export function injectIsPartVisible(
  person: () => PersonIdentity | null | undefined,
): (part: keyof PeopleVisibility) => boolean {
  const visibility = inject(PEOPLE_VISIBILITY);
  const me = inject(ME);
  const isMe = () => !!me() && me()?.id === person()?.id;
  return (part) => !visibility() || !!visibility()?.[part] || isMe();
}

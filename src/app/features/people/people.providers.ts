import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { PeopleVisibilityEffects } from './data/people-visibility.effects';
import { peopleFeature } from './data/people.reducer';

/** Registered at start: no name is drawn anywhere until the event's visibility rules are known. */
export function providePeople(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(peopleFeature),
    provideEffects(PeopleVisibilityEffects),
    { provide: PEOPLE_VISIBILITY, useFactory: () => inject(Store).selectSignal(peopleFeature.selectPeopleVisibility) },
  ]);
}

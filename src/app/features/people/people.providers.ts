import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { PEOPLE_SEARCH } from '@core/people/people-search.token';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { PeopleApiService } from './data/people-api.service';
import { PeopleVisibilityEffects } from './data/people-visibility.effects';
import { peopleVisibilityFeature } from './data/people-visibility.reducer';
import { peopleFeature } from './data/people.reducer';

/** Registered when the app starts, because no page shows a name until the event's visibility rules have loaded. */
export function providePeople(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(peopleFeature),
    provideState(peopleVisibilityFeature),
    provideEffects(PeopleVisibilityEffects),
    {
      provide: PEOPLE_SEARCH,
      useFactory: (api = inject(PeopleApiService)) => api.getAutocompletePaginatedPeople.bind(api),
    },
    {
      provide: PEOPLE_VISIBILITY,
      useFactory: () => inject(Store).selectSignal(peopleVisibilityFeature.selectRules),
    },
  ]);
}

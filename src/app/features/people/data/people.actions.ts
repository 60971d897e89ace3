import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { createActionGroup, props } from '@ngrx/store';

export const PeopleApiActions = createActionGroup({
  source: 'People Api',
  events: {
    'Fetch Visibility Success': props<{ peopleVisibility: PeopleVisibility }>(),
    'Fetch Visibility Failure': props<{ error: unknown }>(),
  },
});

import { AppCoreActions } from '@core/app-core/app-core.actions';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { createFeature, createReducer, on } from '@ngrx/store';
import { PeopleApiActions } from './people.actions';

interface PeopleState {
  /** The event whose rules are held. */
  appName: string | undefined;
  peopleVisibility: PeopleVisibility | undefined;
}

const initialState: PeopleState = { appName: undefined, peopleVisibility: undefined };

export const peopleFeature = createFeature({
  name: 'people',
  reducer: createReducer(
    initialState,
    on(AppCoreActions.initialiseApp, (state, { appName }) =>
      appName === state.appName ? state : { ...initialState, appName },
    ),
    on(PeopleApiActions.fetchVisibilitySuccess, (state, { peopleVisibility }) => ({ ...state, peopleVisibility })),
  ),
});

import { AppCoreActions } from '@core/app/app-core.actions';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { createFeature, createReducer, on } from '@ngrx/store';
import { PeopleApiActions } from './people.actions';

interface PeopleVisibilityState {
  /** The event that `rules` belongs to. */
  appName: string | undefined;
  rules: PeopleVisibility | undefined;
}

const initialState: PeopleVisibilityState = { appName: undefined, rules: undefined };

/**
 * Separate from the `people` slice, which is emptied when the user is logged out. These rules are kept, because names
 * would otherwise disappear from a page that stays open.
 */
export const peopleVisibilityFeature = createFeature({
  name: 'peopleVisibility',
  reducer: createReducer(
    initialState,
    on(AppCoreActions.initialiseApp, (state, { appName }) =>
      appName === state.appName ? state : { ...initialState, appName },
    ),
    on(PeopleApiActions.fetchVisibilitySuccess, (state, { peopleVisibility }) => ({
      ...state,
      rules: peopleVisibility,
    })),
  ),
});

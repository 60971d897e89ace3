import { AppCoreActions } from '@core/app/app-core.actions';
import { isSkippedByBack } from '@core/routing/is-recorded-in-history';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { NavigationHistoryActions } from './navigation-history.actions';
import type { NavigationHistoryItem } from './navigation-history.model';

interface NavigationHistoryState {
  /** Oldest first. The last entry is the visible page. */
  history: NavigationHistoryItem[];
}

const initialState: NavigationHistoryState = { history: [] };

export const navigationHistoryFeature = createFeature({
  name: 'navigationHistory',
  reducer: createReducer(
    initialState,
    on(NavigationHistoryActions.stampSuccess, ({ history }, { item }) => {
      const others = history.filter(({ name }) => !isSkippedByBack(name));
      // Doesn't add a page twice. After a login, the page that was open before the login page is already the newest
      // entry.
      return { history: others.at(-1)?.name === item.name ? others : [...others, item] };
    }),
    on(NavigationHistoryActions.forget, NavigationHistoryActions.back, ({ history }) => ({
      history: history.slice(0, -1),
    })),
    on(AppCoreActions.initialiseAppSuccess, () => initialState),
  ),
  extraSelectors: ({ selectHistory }) => ({
    selectCurrentState: createSelector(selectHistory, (history) => history.at(-1)),
  }),
});

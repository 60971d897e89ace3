import { loadFailed, refreshStarted } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import {
  createPageWindow,
  withLoadedPage,
  withFailedPage,
  withRequestedPage,
  type PageWindow,
} from '@core/data/paging/page-window';
import { createReducer, on } from '@ngrx/store';
import { PeopleApiActions, PeopleListActions } from './people.actions';
import type { PeopleModuleSettings, PersonListItem } from './person.model';

const MAX_PAGES = 3;

export interface PeopleListState {
  status: LoadStatus;
  moduleId: number | null;
  module?: PeopleModuleSettings;
  /** Absent until a search is submitted. */
  search?: string;
  window: PageWindow<PersonListItem>;
}

const initialState: PeopleListState = { status: 'loading', moduleId: null, window: createPageWindow() };

export const peopleListReducer = createReducer(
  initialState,
  on(PeopleListActions.enterPage, (_, { moduleId }) => ({ ...initialState, moduleId })),
  on(PeopleListActions.leavePage, () => initialState),
  on(PeopleListActions.submitSearch, (state, { searchTerm }) => ({
    ...state,
    status: 'loading',
    search: searchTerm,
    window: createPageWindow(),
  })),
  on(PeopleListActions.refresh, ({ window: { first, pages }, ...state }) =>
    refreshStarted({ ...state, window: { first, pages } }),
  ),
  on(PeopleApiActions.fetchListSuccess, (state, { module, paginatedResponse, first }) => ({
    ...state,
    status: 'loaded',
    module,
    window: createPageWindow(paginatedResponse, first),
  })),
  on(PeopleApiActions.fetchListFailure, loadFailed),
  on(PeopleListActions.scrollTo, (state, { position }) =>
    state.status === 'loaded' ? { ...state, window: withRequestedPage(state.window, position) } : state,
  ),
  on(PeopleApiActions.fetchPaginationSuccess, (state, { paginatedResponse }) => ({
    ...state,
    window: withLoadedPage(state.window, paginatedResponse, MAX_PAGES),
  })),
  on(PeopleApiActions.fetchPaginationFailure, (state) => ({
    ...state,
    window: withFailedPage(state.window),
  })),
);

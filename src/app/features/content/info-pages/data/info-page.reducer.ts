import { initialListState, listLoaded, listSearched, loadFailed, refreshStarted } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { InfoPageApiActions, InfoPageDetailsActions, InfoPageListPageActions } from './info-page.actions';
import type { InfoPage, InfoPageEntry } from './info-page.model';

interface DetailsState {
  status: LoadStatus;
  infoPage?: InfoPage;
}

const infoPageListPage = createReducer(
  initialListState<InfoPageEntry>(),
  on(InfoPageListPageActions.enterPage, () => initialListState<InfoPageEntry>()),
  on(InfoPageListPageActions.refreshPageData, refreshStarted),
  on(InfoPageListPageActions.submitSearch, listSearched),
  on(InfoPageApiActions.getInfoPageListPageDataSuccess, (state, { infoPages }) => listLoaded(state, infoPages)),
  on(InfoPageApiActions.getInfoPageListPageDataFailure, loadFailed),
);

const infoPageDetailsPage = createReducer<DetailsState>(
  { status: 'loading' },
  on(InfoPageDetailsActions.enterPage, (): DetailsState => ({ status: 'loading' })),
  on(InfoPageApiActions.getInfoPageDetailsPageDataSuccess, (_, { infoPage }): DetailsState => ({
    status: 'loaded',
    infoPage,
  })),
  on(InfoPageApiActions.getInfoPageDetailsPageDataFailure, loadFailed),
);

const reducer = combineReducers({ infoPageListPage, infoPageDetailsPage });

export const infoPageFeature = createFeature({
  name: 'info-page',
  reducer,
  extraSelectors: ({ selectInfoPageListPage, selectInfoPageDetailsPage }) => ({
    selectListView: createSelector(selectInfoPageListPage, ({ status, rows, searchTerm }) => ({
      status,
      infoPages: filterItemsByTerm(rows, searchTerm, ['title']),
    })),
    selectTitle: createSelector(selectInfoPageDetailsPage, ({ infoPage }) => infoPage?.title),
  }),
});

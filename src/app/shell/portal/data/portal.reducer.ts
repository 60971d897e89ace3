import type { PortalApp, PortalModuleSettings } from '@core/app/portal/portal.model';
import {
  initialListState,
  listLoaded,
  listSearched,
  loadFailed,
  refreshStarted,
  type ListState,
} from '@core/data/loading/list-state';
import { createFeature, createReducer, on } from '@ngrx/store';
import { PORTAL_FILTERS } from './portal-filters';
import { PortalApiActions, PortalInfoPageActions, PortalListPageActions } from './portal.actions';

interface PortalState extends ListState<PortalApp> {
  filterName: string;
  portalModule: PortalModuleSettings | undefined;
  /** The event that the info page shows. */
  portalApp: PortalApp | undefined;
}

const initialState: PortalState = {
  ...initialListState(),
  filterName: PORTAL_FILTERS.all,
  portalModule: undefined,
  portalApp: undefined,
};

export const portalFeature = createFeature({
  name: 'portal',
  reducer: createReducer(
    initialState,
    // Resets the state, so that no page shows or opens the events of another portal.
    on(
      PortalListPageActions.enterPage,
      PortalListPageActions.leavePage,
      PortalInfoPageActions.enterPage,
      PortalInfoPageActions.leavePage,
      () => initialState,
    ),
    on(PortalListPageActions.refreshPageData, refreshStarted),
    on(PortalListPageActions.submitSearch, listSearched),
    on(PortalListPageActions.updateFilter, (state, { filterName }) => ({ ...state, filterName })),
    on(PortalApiActions.getPortalListPageDataSuccess, (state, { portalApps, portalModule }) => ({
      ...listLoaded(state, portalApps),
      portalModule,
    })),
    on(PortalApiActions.getPortalListPageDataFailure, loadFailed),
    on(PortalApiActions.getPortalInfoPageDataSuccess, (state, { portalApp }) => ({ ...state, portalApp })),
  ),
});

import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { createSelector } from '@ngrx/store';
import { passesFilter } from './portal-filters';
import { portalFeature } from './portal.reducer';

export const PortalSelectors = {
  selectListView: createSelector(portalFeature.selectPortalState, ({ rows, searchTerm, filterName, status }) => {
    const now = Date.now();
    const matches = filterItemsByTerm(rows, searchTerm, ['related_app', 'app_name']).filter((app) =>
      passesFilter(app, filterName, now),
    );
    return {
      status,
      filterName,
      featured: matches.filter((app) => app.featured),
      others: matches.filter((app) => !app.featured),
    };
  }),
  selectSinglePortalApp: portalFeature.selectPortalApp,
  selectPortalModule: portalFeature.selectPortalModule,
  selectTitle: createSelector(portalFeature.selectPortalApp, (app) => app?.app_name),
};

import type { ActivatedRouteSnapshot } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { getRouterSelectors } from '@ngrx/router-store';
import { createSelector, type Selector } from '@ngrx/store';
import { ROUTE_PARAMS } from './route-paths';

type CurrentRoute = Pick<ActivatedRouteSnapshot, 'data' | 'fragment' | 'params' | 'queryParams' | 'url'>;

const selectors = getRouterSelectors();

/**
 * These selectors already return the next page's values before the navigation's guards have run. If a guard rejects the
 * navigation, they return the current page's values again.
 */
export const RouterSelectors = {
  ...selectors,
  selectCurrentRoute: selectors.selectCurrentRoute as Selector<object, CurrentRoute | undefined>,
  selectCurrentModuleId: createSelector(selectors.selectRouteParam(ROUTE_PARAMS.moduleId), parseId),
};

import type { ActivatedRouteSnapshot } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { getRouterSelectors } from '@ngrx/router-store';
import { createSelector, type Selector } from '@ngrx/store';
import { ROUTE_PARAMS } from './route-paths';

type CurrentRoute = Pick<ActivatedRouteSnapshot, 'data' | 'fragment' | 'params' | 'queryParams' | 'url'>;

const selectors = getRouterSelectors();

/**
 * The router's slice of the store already changes before a navigation's guards run. If a guard rejects the navigation,
 * the slice is restored.
 */
export const RouterSelectors = {
  ...selectors,
  selectCurrentRoute: selectors.selectCurrentRoute as Selector<object, CurrentRoute | undefined>,
  selectCurrentModuleId: createSelector(selectors.selectRouteParam(ROUTE_PARAMS.moduleId), parseId),
};

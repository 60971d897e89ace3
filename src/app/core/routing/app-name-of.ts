import type { ActivatedRouteSnapshot, Router } from '@angular/router';
import { ROUTE_PARAMS } from './route-paths';

export function appNameOf(route: ActivatedRouteSnapshot): string {
  return route.paramMap.get(ROUTE_PARAMS.appName) ?? '';
}

/** Returns the `appName` of the event whose page is visible, or undefined for pages outside events. */
export function visibleAppNameOf(router: Router): string | undefined {
  const shown = router.routerState.snapshot.root.firstChild?.firstChild;
  return shown?.routeConfig?.path === `:${ROUTE_PARAMS.appName}` ? appNameOf(shown) : undefined;
}

import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type UrlTree } from '@angular/router';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { isPublicPage } from './requested-url';

export function appNameOf(route: ActivatedRouteSnapshot): string {
  return route.paramMap.get(ROUTE_PARAMS.appName) ?? '';
}

/** The event whose page is on show, if any: the pages outside the events show none. */
export function visibleAppNameOf(router: Router): string | undefined {
  const shown = router.routerState.snapshot.root.firstChild?.firstChild;
  return shown?.routeConfig?.path === `:${ROUTE_PARAMS.appName}` ? appNameOf(shown) : undefined;
}

/**
 * A guard's refusal. The page on show stays; while the event shows none yet, or a login form that has done its work,
 * stopping would leave the screen blank, so the answer is the event's own address.
 */
export function cancelOrRedirectToApp(route: ActivatedRouteSnapshot): false | UrlTree {
  const router = inject(Router);
  const appName = appNameOf(route);
  const isDone = router.currentNavigation()?.extras.replaceUrl && isPublicPage(router.parseUrl(router.url));
  return visibleAppNameOf(router) === appName && !isDone ? false : router.createUrlTree(['/', appName]);
}

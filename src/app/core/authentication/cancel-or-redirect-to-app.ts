import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type UrlTree } from '@angular/router';
import { appNameOf, visibleAppNameOf } from '@core/routing/app-name-of';
import { isPublicPage } from './requested-url';

/**
 * Returns a guard's result for a rejected navigation. By default, the visible page stays open. But if the event shows
 * no page yet, or only a login form that is no longer needed, redirects to the event's own URL.
 */
export function cancelOrRedirectToApp(route: ActivatedRouteSnapshot): false | UrlTree {
  const router = inject(Router);
  const appName = appNameOf(route);
  const isDone = router.currentNavigation()?.extras.replaceUrl && isPublicPage(router.parseUrl(router.url));
  return visibleAppNameOf(router) === appName && !isDone ? false : router.createUrlTree(['/', appName]);
}

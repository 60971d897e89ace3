import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type UrlTree } from '@angular/router';
import { appNameOf, visibleAppNameOf } from '@core/routing/app-name-of';
import { isPublicPage } from './requested-url';

/**
 * Returns a guard's result for a rejected navigation: usually `false`, which keeps the visible page open. Returns a
 * redirect to `/{app}` if the visible page doesn't belong to the event, or if it is a login page that the navigation
 * should have replaced.
 */
export function cancelOrRedirectToApp(route: ActivatedRouteSnapshot): false | UrlTree {
  const router = inject(Router);
  const appName = appNameOf(route);
  const isDone = router.currentNavigation()?.extras.replaceUrl && isPublicPage(router.parseUrl(router.url));
  return visibleAppNameOf(router) === appName && !isDone ? false : router.createUrlTree(['/', appName]);
}

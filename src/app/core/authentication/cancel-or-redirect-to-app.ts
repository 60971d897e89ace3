import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type UrlTree } from '@angular/router';
import { appNameOf, visibleAppNameOf } from '@core/routing/app-name-of';
import { isPublicPage } from './requested-url';

/**
 * The result of a guard that rejects a navigation. The visible page stays open. If the event has no visible page yet,
 * or only a login form that is no longer needed, redirects to the event's own URL, since the screen would stay blank.
 */
export function cancelOrRedirectToApp(route: ActivatedRouteSnapshot): false | UrlTree {
  const router = inject(Router);
  const appName = appNameOf(route);
  const isDone = router.currentNavigation()?.extras.replaceUrl && isPublicPage(router.parseUrl(router.url));
  return visibleAppNameOf(router) === appName && !isDone ? false : router.createUrlTree(['/', appName]);
}

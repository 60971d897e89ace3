import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type UrlTree } from '@angular/router';
import { appNameOf, visibleAppNameOf } from '@core/routing/app-name-of';
import { isPublicPage } from './requested-url';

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

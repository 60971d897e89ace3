import type { Navigation, Params, Router } from '@angular/router';
import { navigationInfoOf } from './navigation-info';

/**
 * Stores a page's state in the URL's query. Replaces the current history entry, in the browser and in the app, and
 * leaves the focus and open dialogs alone. The browser keeps `state` with the entry.
 */
export function rewriteQuery(router: Router, queryParams: Params, state?: object): void {
  // Does nothing during a navigation, because the rewrite would cancel the navigation.
  if (router.currentNavigation()) return;
  const url = router.createUrlTree([], { queryParams });
  if (url.toString() !== router.url) void router.navigateByUrl(url, { replaceUrl: true, info: 'query rewrite', state });
}

export function isQueryRewrite(navigation: Navigation | null): boolean {
  return navigationInfoOf(navigation) === 'query rewrite';
}

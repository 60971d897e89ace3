import type { Navigation, Params, Router } from '@angular/router';
import { navigationInfoOf } from './navigation-info';

/**
 * Lets a page keep its state in the address. This is no move: it takes the place of the newest history entry, in
 * the browser and in the app, and leaves the focus and open dialogs alone. The browser keeps `state` with the entry.
 */
export function rewriteQuery(router: Router, queryParams: Params, state?: object): void {
  // It would cancel a navigation that is taking the user elsewhere.
  if (router.currentNavigation()) return;
  const url = router.createUrlTree([], { queryParams });
  if (url.toString() !== router.url) void router.navigateByUrl(url, { replaceUrl: true, info: 'query rewrite', state });
}

export function isQueryRewrite(navigation: Navigation | null): boolean {
  return navigationInfoOf(navigation) === 'query rewrite';
}

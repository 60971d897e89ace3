import { NavigationSkipped, NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when the user navigates, even with the browser's Back button, or to the page that is already open. Use it to
 * cancel a navigation that still waits for a response. Ignores navigations with `replaceUrl`, which happen
 * automatically.
 */
export function userNavigations(router: Router): Observable<unknown> {
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart || event instanceof NavigationSkipped),
    filter(() => {
      const navigation = router.currentNavigation();
      return navigation?.trigger !== 'imperative' || !navigation.extras.replaceUrl;
    }),
  );
}

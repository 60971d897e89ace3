import { NavigationSkipped, NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when the user goes to a page, be it the one on show, and also by Back. An answer to an earlier tap comes too late
 * from then on: it would take them away from there. A page that takes the place of another does so by itself, perhaps
 * just as the user has opened a menu.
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

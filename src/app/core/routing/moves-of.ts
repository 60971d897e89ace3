import { NavigationSkipped, NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when something leads to a page, be it the one on show. A page that takes the place of another does so by itself,
 * perhaps just as the user has opened a menu.
 */
export function movesOf(router: Router): Observable<unknown> {
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart || event instanceof NavigationSkipped),
    filter(() => {
      const navigation = router.currentNavigation();
      return navigation?.trigger === 'imperative' && !navigation.extras.replaceUrl;
    }),
  );
}

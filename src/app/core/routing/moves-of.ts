import { NavigationSkipped, NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when the user goes to another page, also by Back. An answer to an earlier tap comes too late from then on: it would
 * take them away from there.
 */
export function departuresOf(router: Router): Observable<unknown> {
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart),
    filter(
      ({ navigationTrigger }) => navigationTrigger !== 'imperative' || !router.currentNavigation()?.extras.replaceUrl,
    ),
  );
}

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

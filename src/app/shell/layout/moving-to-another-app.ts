import { inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  NavigationSkipped,
  NavigationStart,
  PRIMARY_OUTLET,
  Router,
  type Event,
} from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';

/** A redirect or a newer navigation carries on at once, so neither ends the move. */
function comesToRest(event: Event): boolean {
  if (event instanceof NavigationCancel) {
    const { Redirect, SupersededByNewNavigation } = NavigationCancellationCode;
    return event.code !== Redirect && event.code !== SupersededByNewNavigation;
  }
  return event instanceof NavigationEnd || event instanceof NavigationError || event instanceof NavigationSkipped;
}

/** True while the router is on its way out of the event on show, whose page must not meet the next event's state. */
export function injectMovingToAnotherApp(): Signal<boolean> {
  const router = inject(Router);
  const openApp = injectAppName();
  const moving = signal(false);
  const appOf = (url: string) => router.parseUrl(url).root.children[PRIMARY_OUTLET]?.segments[0]?.path;

  router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
    if (event instanceof NavigationStart) {
      const shownApp = appOf(router.url);
      moving.set(appOf(event.url) !== shownApp || openApp() !== shownApp);
    } else if (comesToRest(event)) {
      const wasAbandonedHalfWay = !(event instanceof NavigationEnd) && openApp() !== appOf(router.url);
      // The other event has started already; entering the address on show again starts its own.
      if (wasAbandonedHalfWay)
        void router.navigateByUrl(router.url, { onSameUrlNavigation: 'reload', replaceUrl: true });
      else moving.set(false);
    }
  });
  return moving.asReadonly();
}

import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn, CanMatchFn } from '@angular/router';
import { appNameOf } from '@core/routing/app-name-of';
import { OpenEventService } from '../start/open-event.service';

/**
 * Always allows the navigation. It is a guard because the router runs `canMatch` guards before it loads the page's
 * code, so the event starts in parallel.
 */
export const startEventWhileCodeLoads: CanMatchFn = (_, [appName]) => {
  if (appName) inject(OpenEventService).startWhileCodeLoads(appName.path);
  return true;
};

/** Opens the event that the URL names. */
export const appNameGuard: CanActivateFn = (route) => inject(OpenEventService).open(appNameOf(route));

/** Also compares with the event that is open, since an earlier navigation to another event may have been cancelled. */
export function entersAnotherApp(from: ActivatedRouteSnapshot, to: ActivatedRouteSnapshot): boolean {
  return appNameOf(from) !== appNameOf(to) || !inject(OpenEventService).isOpen(appNameOf(to));
}

import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn, CanMatchFn } from '@angular/router';
import { appNameOf } from '@core/routing/app-name-of';
import { OpenEventService } from '../start/open-event.service';

/**
 * Starts the event while the router loads the page's code. This is a `canMatch` guard, because the router runs these
 * before it loads the code. It always allows the navigation.
 */
export const startEventWhileCodeLoads: CanMatchFn = (_, [appName]) => {
  if (appName) inject(OpenEventService).startWhileCodeLoads(appName.path);
  return true;
};

/** Opens the event that the URL names. */
export const appNameGuard: CanActivateFn = (route) => inject(OpenEventService).open(appNameOf(route));

/** Also compares the target with the open event, since a navigation to another event may have been cancelled. */
export function entersAnotherApp(from: ActivatedRouteSnapshot, to: ActivatedRouteSnapshot): boolean {
  return appNameOf(from) !== appNameOf(to) || !inject(OpenEventService).isOpen(appNameOf(to));
}

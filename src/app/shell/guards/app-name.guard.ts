import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn, CanMatchFn } from '@angular/router';
import { appNameOf } from '@core/routing/app-name-of';
import { OpenEventService } from '../start/open-event.service';

/**
 * Initialises the app for the event while the router loads the page's code. This is a `canMatch` guard, because the
 * router runs `canMatch` guards before it loads the code. It always allows the navigation.
 */
export const startEventWhileCodeLoads: CanMatchFn = (_, [appName]) => {
  if (appName) inject(OpenEventService).startWhileCodeLoads(appName.path);
  return true;
};

export const appNameGuard: CanActivateFn = (route) => inject(OpenEventService).open(appNameOf(route));

/**
 * Whether the route's guards must run: if the target URL's event isn't that of the current URL, or isn't open. After a
 * cancelled navigation to another event, even the current URL's event might not be open.
 */
export function entersAnotherApp(from: ActivatedRouteSnapshot, to: ActivatedRouteSnapshot): boolean {
  return appNameOf(from) !== appNameOf(to) || !inject(OpenEventService).isOpen(appNameOf(to));
}

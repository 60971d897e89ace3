import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn, CanMatchFn } from '@angular/router';
import { appNameOf } from '@core/routing/app-name-of';
import { OpenEventService } from '../start/open-event.service';

/**
 * Lets everybody through. It is a guard because the router runs those before it fetches the page's code, so that the
 * event starts meanwhile.
 */
export const startEventAhead: CanMatchFn = (_, [appName]) => {
  if (appName) inject(OpenEventService).startAhead(appName.path);
  return true;
};

/** Opens the event that the URL names. */
export const appNameGuard: CanActivateFn = (route) => inject(OpenEventService).open(appNameOf(route));

/** The name in the URL is not enough to go by: a move to another event may have been abandoned half-way. */
export function entersAnotherApp(from: ActivatedRouteSnapshot, to: ActivatedRouteSnapshot): boolean {
  return appNameOf(from) !== appNameOf(to) || !inject(OpenEventService).isOpen(appNameOf(to));
}

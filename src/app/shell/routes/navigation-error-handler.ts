import { ErrorHandler, inject } from '@angular/core';
import { RedirectCommand, Router, type NavigationError } from '@angular/router';
import { pathSegments } from '@core/routing/path-segments';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';

/**
 * A page whose code cannot be fetched leaves the current one on show. On the way into an event there is
 * none, so the failed page takes the place of a blank screen.
 */
export function handleNavigationError({ url, error }: NavigationError): RedirectCommand | undefined {
  const router = inject(Router);
  const [appName] = pathSegments(url);
  const [shown] = pathSegments(router.url);
  const isOutsideEvents = Object.values<string | undefined>(ROOT_ROUTE_PATHS).includes(appName);
  if (!appName || isOutsideEvents || appName === shown) return undefined;

  // Browsers may remember a failed module until the document is replaced, so a retry has to start afresh.
  if (shown === ROOT_ROUTE_PATHS.failedToLoad) {
    location.replace(url);
    return undefined;
  }
  inject(ErrorHandler).handleError(error);
  return new RedirectCommand(router.createUrlTree(['/', ROOT_ROUTE_PATHS.failedToLoad, appName]));
}

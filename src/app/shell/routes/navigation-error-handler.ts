import { ErrorHandler, inject } from '@angular/core';
import { RedirectCommand, Router, type NavigationError } from '@angular/router';
import { injectRequestedUrl } from '@core/authentication/requested-url';
import { ScriptLoadError, ReloadRequiredError } from '@core/device/scripts/import-script';
import { reloadWhenAvailable } from '@core/device/scripts/reload-when-available';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { isOutsideEvents, pathSegments } from '@core/routing/path-segments';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { AppReloadService } from '../reload/app-reload.service';
import { requestedUrlState } from './requested-url-state';

/**
 * Handles a page whose code fails to load. The visible page stays open, and a toast reports the failure. If the user
 * was opening an event, no page of the event is visible, so `AppFailedComponent` opens. If the code can only load after
 * a reload, the app reloads at the page's URL.
 */
export function handleNavigationError({ url, error }: NavigationError): RedirectCommand | undefined {
  const appReload = inject(AppReloadService);
  if (error instanceof ReloadRequiredError && appReload.canReload(url)) {
    console.warn(error);
    return appReload.createReloadCommand(url);
  }

  const router = inject(Router);
  const [appName] = pathSegments(url);
  const isOutside = !appName || isOutsideEvents(url);
  // If a visit's first page is outside events, waits until the page's code is available, and then reloads the app.
  // There is neither a visible page for a toast, nor an event for `AppFailedComponent`.
  if (isOutside && error instanceof ScriptLoadError && !router.lastSuccessfulNavigation()) {
    void reloadWhenAvailable(error);
    return undefined;
  }

  inject(ErrorHandler).handleError(error);
  const requestedUrl = router.serializeUrl(injectRequestedUrl()());
  const [visibleApp] = pathSegments(router.url);
  if (isOutside || appName === visibleApp) {
    inject(ToastService).error();
    return undefined;
  }

  const canRetry = error instanceof ScriptLoadError && !(error instanceof ReloadRequiredError);
  if (visibleApp === ROOT_ROUTE_PATHS.failedToLoad) {
    if (!canRetry) location.replace(url);
    return undefined;
  }
  const failedPage = router.createUrlTree(['/', ROOT_ROUTE_PATHS.failedToLoad, appName]);
  const info = canRetry ? 'retry may succeed' : undefined;
  return new RedirectCommand(failedPage, { state: requestedUrlState(requestedUrl), info });
}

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
 * A page whose code cannot be fetched leaves the current one on show, with a toast. On the way into an event there is
 * none, so the failed page takes the place of a blank screen. Code that only a new document can have is opened in one.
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
  // There is neither a page that could show a toast nor an event that the failed page could open.
  if (isOutside && error instanceof ScriptLoadError && !router.lastSuccessfulNavigation()) {
    void reloadWhenAvailable(error);
    return undefined;
  }

  inject(ErrorHandler).handleError(error);
  const requestedUrl = router.serializeUrl(injectRequestedUrl()());
  const [shown] = pathSegments(router.url);
  if (isOutside || appName === shown) {
    inject(ToastService).error();
    return undefined;
  }

  const canRetry = error instanceof ScriptLoadError && !(error instanceof ReloadRequiredError);
  if (shown === ROOT_ROUTE_PATHS.failedToLoad) {
    if (!canRetry) location.replace(url);
    return undefined;
  }
  const failedPage = router.createUrlTree(['/', ROOT_ROUTE_PATHS.failedToLoad, appName]);
  const info = canRetry ? 'retry may succeed' : undefined;
  return new RedirectCommand(failedPage, { state: requestedUrlState(requestedUrl), info });
}

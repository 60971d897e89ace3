import { ErrorHandler, inject } from '@angular/core';
import { RedirectCommand, Router, type NavigationError } from '@angular/router';
import { injectRequestedUrl } from '@core/authentication/requested-url';
import { ScriptLoadError, OutdatedDocumentError } from '@core/device/scripts/import-script';
import { startAgain } from '@core/device/scripts/start-again';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { isOutsideEvents, pathSegments } from '@core/routing/path-segments';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { AppReloadService } from '../reload/app-reload.service';
import { rememberPage } from './remembered-page';

/**
 * A page whose code cannot be fetched leaves the current one on show, with a toast. On the way into an event
 * there is none, so the failed page takes the place of a blank screen. Code that only a new document can have is opened
 * in one.
 */
export function handleNavigationError({ url, error }: NavigationError): RedirectCommand | undefined {
  const appReload = inject(AppReloadService);
  if (error instanceof OutdatedDocumentError && appReload.mayOpen(url)) {
    console.warn(error);
    return appReload.redirectTo(url);
  }

  const router = inject(Router);
  const [appName] = pathSegments(url);
  const isOutside = !appName || isOutsideEvents(url);
  // There is neither a page that could show a toast nor an event that the failed page could open.
  if (isOutside && error instanceof ScriptLoadError && !router.lastSuccessfulNavigation()) {
    void startAgain(error);
    return undefined;
  }

  inject(ErrorHandler).handleError(error);
  const requestedUrl = router.serializeUrl(injectRequestedUrl()());
  const [shown] = pathSegments(router.url);
  if (isOutside || appName === shown) {
    inject(ToastService).error();
    return undefined;
  }

  const canRetry = error instanceof ScriptLoadError && !(error instanceof OutdatedDocumentError);
  if (shown === ROOT_ROUTE_PATHS.failedToLoad) {
    if (!canRetry) location.replace(url);
    return undefined;
  }
  const failedPage = router.createUrlTree(['/', ROOT_ROUTE_PATHS.failedToLoad, appName]);
  const info = canRetry ? 'retry may succeed' : undefined;
  return new RedirectCommand(failedPage, { state: rememberPage(requestedUrl), info });
}

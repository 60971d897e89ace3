import type { HttpInterceptorFn } from '@angular/common/http';
import { inject, Injector } from '@angular/core';
import { pathBelowApi } from '@core/api/http/api-urls';
import { hasStatus } from '@core/api/http/http-status';
import { IS_REJECTION_EXPECTED } from '@core/api/http/rejection-expected';
import { markErrorShown } from '@core/api/http/shown-errors';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { Store } from '@ngrx/store';
import { catchError, mergeMap, take, throwError } from 'rxjs';
import { isRefreshCall } from './auth.interceptor';

/**
 * The URLs of requests that show no toast after a 403. The portal page explains the 403 itself, and tokens of the
 * realtime services are fetched in the background.
 */
const PATHS_WITHOUT_TOAST = /\/portal\/apps\/\d+\/authorize\/|\/(get-ably-token|chat-login)\/$/;

/**
 * Matches the URL of a meeting. If reading a meeting leads to a 403, there is no toast, because the app continues
 * without the response. It refetches a meeting before it saves changes, but the server might not let an invitee read
 * it.
 */
const MEETING_PATH = /\/mbookings\/meeting\/\d+\/$/;

/** After a 403 from the API, shows a toast. If there is no page to go back to, opens the home page. */
export const forbiddenInterceptor: HttpInterceptorFn = (request, next) => {
  const path = pathBelowApi(request.url);
  if (path === undefined || PATHS_WITHOUT_TOAST.test(path) || isRefreshCall(request.url)) return next(request);
  if (request.context.get(IS_REJECTION_EXPECTED) || (request.method === 'GET' && MEETING_PATH.test(path)))
    return next(request);

  const injector = inject(Injector);
  const store = inject(Store);
  const isStarting = store.selectSignal(AppCoreSelectors.selectAppInitialising);
  const currentAppName = store.selectSignal(AppCoreSelectors.selectAppName);
  // Shows no toast if refetching the open event's settings leads to a 403. This happens in the background, and the
  // visible page keeps its previous settings.
  if (!isStarting() && path === `apps/${currentAppName()}/`) return next(request);

  const isCurrent = inject(CurrentLoginService).createUnchangedCheck();

  return next(request).pipe(
    catchError((error: unknown) => {
      // Ignores a 403 if the user has logged in or out, or opened another event, since the request.
      if (!hasStatus(error, 403) || !isCurrent()) throw error;
      markErrorShown(error);
      return injector
        .get(NavigationHistoryService)
        .canGoBack()
        .pipe(
          take(1),
          mergeMap((canGoBack) => {
            // While the app is opening an event, doesn't open the home page, because the requested page will open.
            if (!canGoBack && !isStarting()) store.dispatch(AppCoreActions.navigateHome());
            injector.get(ToastService).error('UNAVAILABLE_RESOURCE');
            return throwError(() => error);
          }),
        );
    }),
  );
};

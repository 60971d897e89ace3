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
const WITHOUT_TOAST = /\/portal\/apps\/\d+\/authorize\/|\/(get-ably-token|chat-login)\/$/;

/**
 * A 403 for a meeting shows no toast, because the app continues without the response. The app refetches a meeting
 * before it saves changes, but the server may not let an invitee read the meeting.
 */
const MEETING = /\/mbookings\/meeting\/\d+\/$/;

/** After a 403 from the API, shows a toast. If there is no page to go back to, opens the home page. */
export const forbiddenInterceptor: HttpInterceptorFn = (request, next) => {
  const path = pathBelowApi(request.url);
  if (path === undefined || WITHOUT_TOAST.test(path) || isRefreshCall(request.url)) return next(request);
  if (request.context.get(IS_REJECTION_EXPECTED) || (request.method === 'GET' && MEETING.test(path)))
    return next(request);

  const injector = inject(Injector);
  const store = inject(Store);
  const isStarting = store.selectSignal(AppCoreSelectors.selectAppInitialising);
  const openApp = store.selectSignal(AppCoreSelectors.selectAppName);
  // The open event's settings are refetched in the background. After a 403, the visible page keeps the settings that it
  // has, without a toast.
  if (!isStarting() && path === `apps/${openApp()}/`) return next(request);

  const isCurrent = inject(CurrentLoginService).createUnchangedCheck();

  return next(request).pipe(
    catchError((error: unknown) => {
      // Ignores a 403 that belongs to an earlier login or event.
      if (!hasStatus(error, 403) || !isCurrent()) throw error;
      markErrorShown(error);
      return injector
        .get(NavigationHistoryService)
        .canGoBack()
        .pipe(
          take(1),
          mergeMap((canGoBack) => {
            // While an event is starting, doesn't open the home page, because the requested page will open.
            if (!canGoBack && !isStarting()) store.dispatch(AppCoreActions.navigateHome());
            injector.get(ToastService).error('UNAVAILABLE_RESOURCE');
            return throwError(() => error);
          }),
        );
    }),
  );
};

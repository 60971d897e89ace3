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

/** The portal page explains this refusal itself, and nobody has asked for a token of the realtime service. */
const WITHOUT_TOAST = /\/portal\/apps\/\d+\/authorize\/|\/(get-ably-token|chat-login)\/$/;

/** The app reads these again before it saves, and goes on without the answer if an invitee may not have it. */
const MEETING = /\/mbookings\/meeting\/\d+\/$/;

/** Tells the user about a 403 of the API, and leads them somewhere they may be. */
export const forbiddenInterceptor: HttpInterceptorFn = (request, next) => {
  const path = pathBelowApi(request.url);
  if (path === undefined || WITHOUT_TOAST.test(path) || isRefreshCall(request.url)) return next(request);
  if (request.context.get(IS_REJECTION_EXPECTED) || (request.method === 'GET' && MEETING.test(path)))
    return next(request);

  const injector = inject(Injector);
  const store = inject(Store);
  const isStarting = store.selectSignal(AppCoreSelectors.selectAppInitialising);
  const openApp = store.selectSignal(AppCoreSelectors.selectAppName);
  // The open event's settings are read again in the background. If that is refused, the user is not told, and the page
  // on show goes on with the settings it has.
  if (!isStarting() && path === `apps/${openApp()}/`) return next(request);

  const isCurrent = inject(CurrentLoginService).createUnchangedCheck();

  return next(request).pipe(
    catchError((error: unknown) => {
      // A refusal meant for an earlier login or event says nothing about this one.
      if (!hasStatus(error, 403) || !isCurrent()) throw error;
      markErrorShown(error);
      return injector
        .get(NavigationHistoryService)
        .canGoBack()
        .pipe(
          take(1),
          mergeMap((canGoBack) => {
            // While an event starts, the page asked for is still to come.
            if (!canGoBack && !isStarting()) store.dispatch(AppCoreActions.navigateHome());
            injector.get(ToastService).error('UNAVAILABLE_RESOURCE');
            return throwError(() => error);
          }),
        );
    }),
  );
};

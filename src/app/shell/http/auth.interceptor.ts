import type { HttpEvent, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { pathBelowApi } from '@core/api/http/api-urls';
import { hasStatus } from '@core/api/http/http-status';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { tokenHeader } from '@core/authentication/token-header';
import { TokenRefreshService } from '@shell/http/token-refresh.service';
import { catchError, switchMap, type Observable } from 'rxjs';

/** Whether a URL is the token refresh endpoint. `TokenRefreshService` handles that endpoint's 401 and 403 responses. */
export function isRefreshCall(url: string): boolean {
  return /^apps\/[^/]+\/refresh-token\/$/.test(pathBelowApi(url) ?? '');
}

/** Sends the user's token. After a 401, refreshes the token and resends the request. */
export const authInterceptor: HttpInterceptorFn = (request, next) => {
  const login = inject(CurrentLoginService);
  const firstToken = login.userAuthInfo()?.auth.token;
  if (firstToken === undefined || !login.mayReceiveCredentials(request.url)) return next(request);

  const tokens = inject(TokenRefreshService);
  const isCurrent = login.createUnchangedCheck();
  const send = (token: string) => next(request.clone({ setHeaders: tokenHeader(token) }));

  const sendAndRefresh = (token: string): Observable<HttpEvent<unknown>> =>
    send(token).pipe(
      catchError((error: unknown) => {
        if (!hasStatus(error, 401) || !isCurrent() || isRefreshCall(request.url)) throw error;
        // On a slow network, a 401 may arrive after another request has already refreshed the token.
        const currentToken = login.userAuthInfo()?.auth.token;
        if (currentToken && currentToken !== token) return send(currentToken);
        const fromOtherTab = tokens.takeTokenFromOtherTab();
        return fromOtherTab ? sendAndRefresh(fromOtherTab) : tokens.refresh(error).pipe(switchMap(send));
      }),
    );
  return sendAndRefresh(firstToken);
};

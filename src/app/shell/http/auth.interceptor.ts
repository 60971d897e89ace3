import type { HttpEvent, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { pathBelowApi } from '@core/api/http/api-urls';
import { hasStatus } from '@core/api/http/http-status';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { tokenHeader } from '@core/authentication/token-header';
import { TokenRefreshService } from '@shell/http/token-refresh.service';
import { catchError, switchMap, type Observable } from 'rxjs';

/** The call that renews the token. `TokenRefreshService` handles its refusals itself. */
export function isRefreshCall(url: string): boolean {
  return /^apps\/[^/]+\/refresh-token\/$/.test(pathBelowApi(url) ?? '');
}

/** Sends the user's token, and on a 401 sends the request once more with a renewed one. */
export const authInterceptor: HttpInterceptorFn = (request, next) => {
  const login = inject(CurrentLoginService);
  const firstToken = login.userAuthInfo()?.auth.token;
  if (firstToken === undefined || !login.mayReceiveCredentials(request.url)) return next(request);

  const tokens = inject(TokenRefreshService);
  const isCurrent = login.createUnchangedCheck();
  const send = (token: string) => next(request.clone({ setHeaders: tokenHeader(token) }));

  const sendAndRenew = (token: string): Observable<HttpEvent<unknown>> =>
    send(token).pipe(
      catchError((error: unknown) => {
        if (!hasStatus(error, 401) || !isCurrent() || isRefreshCall(request.url)) throw error;
        // On a slow network a refusal can arrive after the refresh that its neighbours caused has ended.
        const known = login.userAuthInfo()?.auth.token;
        if (known && known !== token) return send(known);
        const fromOtherTab = tokens.takeFromOtherTab();
        return fromOtherTab ? sendAndRenew(fromOtherTab) : tokens.refresh(error).pipe(switchMap(send));
      }),
    );
  return sendAndRenew(firstToken);
};

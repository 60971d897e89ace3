import type { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, switchMap } from 'rxjs';
import { pathBelowApi } from '../api/api-urls';
import { CurrentLoginService } from '../authentication/current-login.service';
import { TokenRefreshService } from '../authentication/token-refresh.service';
import { hasStatus } from './http-status';

export function isRefreshCall(url: string): boolean {
  return /^apps\/[^/]+\/refresh-token\/$/.test(pathBelowApi(url) ?? '');
}

/** Sends the user's token, and on a 401 sends the request once more with a renewed one. */
export const authInterceptor: HttpInterceptorFn = (request, next) => {
  const login = inject(CurrentLoginService);
  const sentToken = login.userAuthInfo()?.auth.token;
  if (sentToken === undefined || !login.mayReceiveCredentials(request.url)) return next(request);

  const tokens = inject(TokenRefreshService);
  const isCurrent = login.mark();
  const send = (token: string) => next(request.clone({ setHeaders: { Authorization: `Token ${token}` } }));

  return send(sentToken).pipe(
    catchError((error: unknown) => {
      if (!hasStatus(error, 401) || !isCurrent()) throw error;
      if (isRefreshCall(request.url)) return tokens.giveUp(error);
      // On a slow network a refusal can arrive after the refresh that its neighbours caused has ended.
      const token = login.userAuthInfo()?.auth.token;
      return token && token !== sentToken ? send(token) : tokens.refresh(error).pipe(switchMap(send));
    }),
  );
};

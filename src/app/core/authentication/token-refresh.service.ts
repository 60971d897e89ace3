import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Store } from '@ngrx/store';
import { catchError, finalize, mergeMap, of, shareReplay, throwError, type Observable } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { markAnnounced } from '../http/announced-errors';
import { hasStatus } from '../http/http-status';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationApiService } from './authentication-api.service';
import { CurrentLoginService } from './current-login.service';
import { StoredLoginService } from './stored-login.service';

/** Renews the token once for all the requests that were refused with it. */
@Service()
export class TokenRefreshService {
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly login = inject(CurrentLoginService);
  private readonly store = inject(Store);
  private readonly storedLogin = inject(StoredLoginService);
  private refreshing: { token$: Observable<string>; isCurrent: () => boolean } | undefined;

  /** The new token. A refresh runs to its end even when no caller waits: the server may have retired the old one. */
  refresh(refusal: HttpErrorResponse): Observable<string> {
    if (this.refreshing?.isCurrent()) return this.refreshing.token$;

    const appName = this.appName();
    const refreshToken = this.login.userAuthInfo()?.auth.refresh_token ?? this.storedLogin.readRefreshToken(appName);
    if (!refreshToken) return this.endLogin(refusal);

    const isCurrent = this.login.mark();
    const token$ = this.api.refreshAuthToken(appName, refreshToken).pipe(
      mergeMap((basicAuth) => {
        if (!isCurrent()) return throwError(() => refusal);
        this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
        return of(basicAuth.token);
      }),
      catchError((error: unknown) => {
        if (!isCurrent()) throw error;
        // Two tabs may spend the same refresh token, and only the first gets a new one for it.
        const token = this.takeFromOtherTab();
        if (token) return of(token);
        if (hasStatus(error, 401, 403)) return this.endLogin(error);
        throw error;
      }),
      finalize(() => {
        if (this.refreshing?.isCurrent === isCurrent) this.refreshing = undefined;
      }),
      shareReplay({ bufferSize: 1, refCount: false }),
    );
    this.refreshing = { token$, isCurrent };
    return token$;
  }

  /** The token that another tab has got for this login since, which then is this tab's too. */
  takeFromOtherTab(): string | undefined {
    const held = this.login.userAuthInfo();
    const renewed = held && this.storedLogin.findRenewed(this.appName(), held);
    if (renewed) this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: renewed.auth }));
    return renewed?.auth.token;
  }

  /** The user is told why. */
  private endLogin(error: HttpErrorResponse): Observable<never> {
    markAnnounced(error);
    this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    return throwError(() => error);
  }
}

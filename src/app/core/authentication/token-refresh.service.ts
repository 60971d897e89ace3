import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Store } from '@ngrx/store';
import { finalize, mergeMap, of, shareReplay, throwError, type Observable } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { markAnnounced } from '../http/announced-errors';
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
    if (!refreshToken) return this.giveUp(refusal);

    const isCurrent = this.login.mark();
    const token$ = this.api.refreshAuthToken(appName, refreshToken).pipe(
      mergeMap((basicAuth) => {
        if (!isCurrent()) return throwError(() => refusal);
        this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
        return of(basicAuth.token);
      }),
      finalize(() => {
        if (this.refreshing?.isCurrent === isCurrent) this.refreshing = undefined;
      }),
      shareReplay({ bufferSize: 1, refCount: false }),
    );
    this.refreshing = { token$, isCurrent };
    return token$;
  }

  /** Ends the login, which tells the user that the session has expired. */
  giveUp(error: HttpErrorResponse): Observable<never> {
    markAnnounced(error);
    this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    return throwError(() => error);
  }
}

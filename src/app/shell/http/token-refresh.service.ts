import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { markErrorShown } from '@core/api/http/shown-errors';
import { injectAppName } from '@core/app/current-app-name';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import type { RefreshedTokens, UserAuthInfo } from '@core/authentication/authentication.model';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { WindowToken } from '@core/device/browser/window.token';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { withTabLock } from '@core/device/storage/with-tab-lock';
import { Store } from '@ngrx/store';
import {
  catchError,
  defer,
  filter,
  finalize,
  firstValueFrom,
  mergeMap,
  Observable,
  of,
  race,
  shareReplay,
  throwError,
  timer,
} from 'rxjs';

const STORAGE_DELAY_MS = 2000;

/**
 * Refreshes the token only once for all requests that got a 401 with the same token. There is no timeout, because the
 * server may already have invalidated the old refresh token. Sending that token again would log the user out.
 */
@Service()
export class TokenRefreshService {
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly login = inject(CurrentLoginService);
  private readonly storage = inject(StorageService);
  private readonly store = inject(Store);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly pendingActions = inject(PendingActions);
  private readonly window = inject(WindowToken);
  private refreshing: { token$: Observable<string>; isCurrent: () => boolean } | undefined;

  /** Returns the new token. The refresh continues even if all callers have unsubscribed. */
  refresh(rejection: HttpErrorResponse): Observable<string> {
    if (this.refreshing?.isCurrent()) return this.refreshing.token$;

    const isCurrent = this.login.createUnchangedCheck();
    const renewal$ = this.withLock(() => this.renew(rejection, isCurrent));
    // Tracks the refresh, because a reload of the app waits for tracked actions. Otherwise, the reload would lose the
    // new tokens, and the app would send the old refresh token again.
    const token$ = this.pendingActions.track(rejection, renewal$).pipe(
      finalize(() => {
        if (this.refreshing?.isCurrent === isCurrent) this.refreshing = undefined;
      }),
      shareReplay({ bufferSize: 1, refCount: false }),
    );
    this.refreshing = { token$, isCurrent };
    return token$;
  }

  /** If another tab has refreshed this user's token, returns the new token and uses it in this tab. */
  takeTokenFromOtherTab(): string | undefined {
    const renewed = this.findRenewedLogin();
    return renewed && this.useTokens(renewed.auth);
  }

  private useTokens(basicAuth: RefreshedTokens): string {
    this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
    return basicAuth.token;
  }

  private findRenewedLogin(): UserAuthInfo | undefined {
    const currentLogin = this.login.userAuthInfo();
    return currentLogin && this.storedLogin.findRenewed(this.appName(), currentLogin);
  }

  private renew(rejection: HttpErrorResponse, isCurrent: () => boolean): Observable<string> {
    if (!isCurrent()) return throwError(() => rejection);
    const token = this.takeTokenFromOtherTab();
    if (token) return of(token);

    const appName = this.appName();
    const login = this.login.userAuthInfo();
    // Prefers the stored refresh token, because a refresh for another event may have used up the refresh token of this
    // tab.
    const refreshToken = this.storedLogin.readRefreshToken(appName, login) ?? login?.auth.refresh_token;
    if (!refreshToken) return this.endLogin(rejection);

    return this.api.refreshAuthToken(appName, refreshToken).pipe(
      mergeMap((basicAuth) => {
        // A response without a token counts as a rejection.
        if (!isCurrent() || !basicAuth.token) return throwError(() => rejection);
        // If this tab was frozen during the request, another tab may have got a newer token in the meantime.
        const newerTokens = this.findRenewedLogin()?.auth;
        return of(this.useTokens(newerTokens && newerTokens.iat > basicAuth.iat ? newerTokens : basicAuth));
      }),
      catchError((error: unknown) => {
        if (!isCurrent()) throw error;
        const renewed = this.takeTokenFromOtherTab();
        if (renewed) return of(renewed);
        if (hasStatus(error, 401, 403)) return this.endLogin(error);
        throw error;
      }),
    );
  }

  /**
   * Lets only one tab at a time refresh its token. Otherwise, tabs that wake up simultaneously would all send the same
   * refresh token, which may work only once. A portal shares the token with its events, so the lock applies to all
   * events.
   */
  private withLock(renew: () => Observable<string>): Observable<string> {
    // Older browsers and pages without HTTPS have no `navigator.locks`.
    const locks = this.window.navigator.locks as LockManager | undefined;
    if (!locks) return defer(renew);
    return defer(() =>
      withTabLock(locks, 'token-refresh', async (hasWaited) => {
        if (hasWaited) await this.waitForStoredLogin();
        return firstValueFrom(renew());
      }),
    );
  }

  /**
   * Waits until this tab can read the credentials that another tab has stored. This may be slightly after this tab has
   * got the lock.
   */
  private waitForStoredLogin(): Promise<unknown> {
    const record$ = this.storage.watch(AUTH_STORAGE_KEYS.appUserAuthInfo(this.appName()));
    return firstValueFrom(race(record$.pipe(filter(() => !!this.findRenewedLogin())), timer(STORAGE_DELAY_MS)));
  }

  /** Marks the error as shown, because the logout itself tells the user the reason. */
  private endLogin(error: HttpErrorResponse): Observable<never> {
    markErrorShown(error);
    this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    return throwError(() => error);
  }
}

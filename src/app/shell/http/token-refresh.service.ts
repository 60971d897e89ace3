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
 * Renews the token once for all the requests that were refused with it. The renewal is waited for as long as it takes:
 * the server may have retired the old token, and would end the login if that came a second time.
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

  /** The new token. A refresh runs to its end even when no caller waits. */
  refresh(refusal: HttpErrorResponse): Observable<string> {
    if (this.refreshing?.isCurrent()) return this.refreshing.token$;

    const isCurrent = this.login.createUnchangedCheck();
    const renewal$ = this.inTurnWithOtherTabs(() => this.renew(refusal, isCurrent));
    // Tracked, so that a reload waits for it. Otherwise, the new token would be lost, and the old one sent again.
    const token$ = this.pendingActions.track(refusal, renewal$).pipe(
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
    const renewed = this.findRenewed();
    return renewed && this.take(renewed.auth);
  }

  private take(basicAuth: RefreshedTokens): string {
    this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
    return basicAuth.token;
  }

  private findRenewed(): UserAuthInfo | undefined {
    const held = this.login.userAuthInfo();
    return held && this.storedLogin.findRenewed(this.appName(), held);
  }

  private renew(refusal: HttpErrorResponse, isCurrent: () => boolean): Observable<string> {
    if (!isCurrent()) return throwError(() => refusal);
    const token = this.takeFromOtherTab();
    if (token) return of(token);

    const appName = this.appName();
    const login = this.login.userAuthInfo();
    // The device's comes first: a renewal for another event may have spent the one that this tab remembers.
    const refreshToken = this.storedLogin.readRefreshToken(appName, login) ?? login?.auth.refresh_token;
    if (!refreshToken) return this.endLogin(refusal);

    return this.api.refreshAuthToken(appName, refreshToken).pipe(
      mergeMap((basicAuth) => {
        // An answer without a token refuses it, too.
        if (!isCurrent() || !basicAuth.token) return throwError(() => refusal);
        // If this tab has been frozen meanwhile, another may have renewed the token after it.
        const later = this.findRenewed()?.auth;
        return of(this.take(later && later.iat > basicAuth.iat ? later : basicAuth));
      }),
      catchError((error: unknown) => {
        if (!isCurrent()) throw error;
        const renewed = this.takeFromOtherTab();
        if (renewed) return of(renewed);
        if (hasStatus(error, 401, 403)) return this.endLogin(error);
        throw error;
      }),
    );
  }

  /**
   * Tabs that wake together would all spend the same refresh token, which may be good for one renewal only. A portal
   * shares it with its events, so all renewals on the device take turns.
   */
  private inTurnWithOtherTabs(renew: () => Observable<string>): Observable<string> {
    // Older browsers, and pages that are not served securely, have no locks.
    const locks = this.window.navigator.locks as LockManager | undefined;
    if (!locks) return defer(renew);
    return defer(() =>
      withTabLock(locks, 'token-refresh', async (hasWaited) => {
        if (hasWaited) await this.untilStored();
        return firstValueFrom(renew());
      }),
    );
  }

  /** Browsers may pass the turn on a little before the other tab's record can be read here. */
  private untilStored(): Promise<unknown> {
    const record$ = this.storage.watch(AUTH_STORAGE_KEYS.appUserAuthInfo(this.appName()));
    return firstValueFrom(race(record$.pipe(filter(() => !!this.findRenewed())), timer(STORAGE_DELAY_MS)));
  }

  /** The end of the login tells the user why, so nothing else need announce this error. */
  private endLogin(error: HttpErrorResponse): Observable<never> {
    markErrorShown(error);
    this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    return throwError(() => error);
  }
}

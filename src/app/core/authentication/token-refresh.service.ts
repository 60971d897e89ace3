import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  catchError,
  defer,
  filter,
  finalize,
  firstValueFrom,
  fromEvent,
  mergeMap,
  Observable,
  of,
  race,
  shareReplay,
  startWith,
  throwError,
  timer,
} from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { markAnnounced } from '../http/announced-errors';
import { hasStatus } from '../http/http-status';
import { WindowToken } from '../window/window.token';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationApiService } from './authentication-api.service';
import type { UserAuthInfo } from './authentication.model';
import { CurrentLoginService } from './current-login.service';
import { StoredLoginService } from './stored-login.service';

const STORAGE_DELAY_MS = 2000;
/** How often a tab that waits for its turn asks whether the other is still awake. */
const ASK_EVERY_MS = 15_000;

/**
 * Renews the token once for all the requests that were refused with it. The renewal is waited for as long as it takes:
 * the server may have retired the old token, and would end the login if that came a second time.
 */
@Service()
export class TokenRefreshService {
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly login = inject(CurrentLoginService);
  private readonly store = inject(Store);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly window = inject(WindowToken);
  private refreshing: { token$: Observable<string>; isCurrent: () => boolean } | undefined;

  /** The new token. A refresh runs to its end even when no caller waits. */
  refresh(refusal: HttpErrorResponse): Observable<string> {
    if (this.refreshing?.isCurrent()) return this.refreshing.token$;

    const isCurrent = this.login.mark();
    const token$ = this.inTurnWithOtherTabs(() => this.renew(refusal, isCurrent)).pipe(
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
    return renewed && this.take(renewed);
  }

  private take({ auth }: UserAuthInfo): string {
    this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: auth }));
    return auth.token;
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
    const refreshToken = login?.auth.refresh_token ?? this.storedLogin.readRefreshToken(appName, login);
    if (!refreshToken) return this.endLogin(refusal);

    return this.api.refreshAuthToken(appName, refreshToken).pipe(
      mergeMap((basicAuth) => {
        if (!isCurrent()) return throwError(() => refusal);
        // If this tab has been frozen meanwhile, another may have renewed the token after it.
        const later = this.findRenewed();
        if (later && later.auth.iat > basicAuth.iat) return of(this.take(later));
        this.store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
        return of(basicAuth.token);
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

  /** Tabs that wake together would all spend the same refresh token, which may be good for one renewal only. */
  private inTurnWithOtherTabs(renew: () => Observable<string>): Observable<string> {
    // Older browsers, and pages that are not served securely, have no locks.
    const locks = this.window.navigator.locks as LockManager | undefined;
    if (!locks) return defer(renew);

    const turn = `${this.appName()}-token-refresh`;
    const renewNow = () => this.whileSayingSo(turn, () => firstValueFrom(renew()));
    return defer(async () => {
      const token = await locks.request(turn, { ifAvailable: true }, (lock) => lock && renewNow());
      if (token) return token;

      const patience = new AbortController();
      const line = new BroadcastChannel(turn);
      let isAwake = true;
      line.onmessage = ({ data }) => (isAwake ||= data === 'Awake');
      const questions = setInterval(() => {
        // A tab that the device has frozen never passes the turn on.
        if (!isAwake) patience.abort();
        isAwake = false;
        line.postMessage('Awake?');
      }, ASK_EVERY_MS);
      const endWait = () => {
        clearInterval(questions);
        line.close();
      };
      const renewNext = () => {
        endWait();
        return this.untilStored().then(renewNow);
      };
      return locks.request(turn, { signal: patience.signal }, renewNext).catch((error: unknown) => {
        endWait();
        if (patience.signal.aborted) return renewNow();
        throw error;
      });
    });
  }

  /** Lets the other tabs know that this one is awake and still waits for its answer, which may take minutes. */
  private async whileSayingSo<Result>(turn: string, renew: () => Promise<Result>): Promise<Result> {
    const line = new BroadcastChannel(turn);
    line.onmessage = ({ data }) => data === 'Awake?' && line.postMessage('Awake');
    return renew().finally(() => line.close());
  }

  /** Browsers may pass the turn on a little before the other tab's record can be read here. */
  private untilStored(): Promise<unknown> {
    const stored$ = fromEvent(this.window, 'storage').pipe(
      startWith(null),
      filter(() => !!this.findRenewed()),
    );
    return firstValueFrom(race(stored$, timer(STORAGE_DELAY_MS)));
  }

  /** The end of the login tells the user why, so nothing else need announce this error. */
  private endLogin(error: HttpErrorResponse): Observable<never> {
    markAnnounced(error);
    this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    return throwError(() => error);
  }
}

import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { isTransientError } from '@core/api/http/http-status';
import { AppCoreActions } from '@core/app/app-core.actions';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { injectRequestedUrl, isPublicPage } from '@core/authentication/requested-url';
import { SSO_TOKEN_PARAM, withoutSsoToken } from '@core/authentication/sso-token';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { readLatest } from '@core/data/loading/read-latest';
import { tabStorage } from '@core/device/storage/tab-storage';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, map } from 'rxjs';
import { injectTakeRedirectUrl } from '../login/login-redirect';
import { SsoAuthService } from './sso-auth.service';
import { SsoService } from './sso.service';

/** After this time, the provider's token has probably expired, and another person may be using the device. */
const TOKEN_LIFETIME_MS = 5 * 60_000;

/**
 * Stores the token from the URL for this browser tab until the server has accepted or rejected it, because people
 * reload on slow connections.
 */
const ssoTokenStorage = (appName: string) => tabStorage(`${appName}-sso-token`);

interface KeptToken {
  authToken: string;
  since: number;
}

/**
 * Single sign-on, in order: opens the provider, exchanges its token, and opens the requested page. A browser leaves the
 * app and restarts it afterwards. A native build stays on its login page.
 */
@Injectable()
export class SsoEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(SsoAuthService);
  private readonly appName = injectAppName();
  private readonly location = inject(Location);
  private readonly requestedUrl = injectRequestedUrl();
  private readonly router = inject(Router);
  private readonly sso = inject(SsoService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly takeRedirectUrl = injectTakeRedirectUrl();
  private readonly toasts = inject(ToastService);
  private readonly user = inject(Store).selectSignal(AuthenticationSelectors.selectUser);
  /**
   * The single sign-on token from the URL. Read as soon as the app is initialised for the event, because an expired
   * stored login may redirect to another URL afterwards.
   */
  private pendingToken: { appName: string; authToken: string } | undefined;

  /** Stores the login page's `redirect` parameter, which is lost when the browser leaves the app. */
  readonly saveRedirectUrl$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.ssoOpenLogin),
      map(() => this.router.parseUrl(this.router.url).queryParamMap.get('redirect')),
      filter((redirectUrl) => redirectUrl !== null),
      map((redirectUrl) => AuthenticationActions.setRedirectUrl({ redirectUrl })),
    ),
  );

  readonly ssoOpenLogin$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.ssoOpenLogin),
        exhaustMap(({ loginUrl }) => this.sso.open(loginUrl).catch(() => this.toasts.error())),
      ),
    { dispatch: false },
  );

  readonly takeSsoTokenFromUrl$ = createSideEffect([AppCoreActions.initialiseApp], ({ appName }) => {
    // Reads the URL of the pending navigation, because no route is active until the guards have finished.
    const url = this.router.currentNavigation()?.extractedUrl;
    const authToken = url?.queryParamMap.get(SSO_TOKEN_PARAM);
    if (!authToken) return;
    this.pendingToken = { appName, authToken };
    ssoTokenStorage(appName).write({ authToken, since: Date.now() } satisfies KeptToken);
    const visibleUrl = this.router.parseUrl(this.location.path(true));
    this.location.replaceState(this.router.serializeUrl(withoutSsoToken(visibleUrl)), '', this.location.getState());
  });

  readonly listenForSsoAuthToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      map(() => {
        const authToken =
          this.pendingToken?.appName === this.appName() ? this.pendingToken.authToken : this.readKeptToken();
        this.pendingToken = undefined;
        return authToken
          ? AuthenticationActions.ssoExchangeToken({ authToken })
          : AuthenticationActions.ssoHasSettled();
      }),
    ),
  );

  readonly ssoExchangeToken$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.ssoExchangeToken],
      read: ({ authToken }, appName) =>
        this.api
          .validate(authToken)
          .pipe(
            map(({ otp_signature: otpSignature, ...userAuthInfo }) =>
              AuthenticationApiActions.exchangeAuthTokenSuccess({ appName, userAuthInfo, otpSignature }),
            ),
          ),
      failure: AuthenticationApiActions.exchangeAuthTokenFailure,
      // Not cancelled when a login ends, because this request creates the next login. The first page waits for the
      // outcome.
      outlivesLogin: true,
      // No retry: startup continues without this login, and the server accepts a token only once.
      canTryAgain: false,
    }),
  );

  /**
   * Clears the stored token once the server has accepted or rejected it. Also clears the token when another login
   * starts, because that may be another person's login.
   */
  readonly clearKeptToken$ = createSideEffect(
    [
      AuthenticationApiActions.exchangeAuthTokenSuccess,
      AuthenticationApiActions.exchangeAuthTokenFailure,
      AuthenticationActions.checkEmailAddress,
      AuthenticationActions.ssoOpenLogin,
    ],
    (action) => {
      const isTransient = 'error' in action && isTransientError(action.error);
      if (!isTransient) ssoTokenStorage(this.appName()).remove();
    },
  );

  /**
   * Opens the requested page. If the login page is open, as in a native build, `LoginPageEffects` does this instead.
   */
  readonly openRedirectUrl$ = createSideEffect([AuthenticationApiActions.exchangeAuthTokenSuccess], () => {
    const url = isPublicPage(this.requestedUrl()) ? undefined : this.takeRedirectUrl();
    if (url) void this.router.navigateByUrl(url, { replaceUrl: true });
  });

  /** The first page's guard waits for this action. */
  readonly ssoSettled$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.exchangeAuthTokenSuccess, AuthenticationApiActions.exchangeAuthTokenFailure),
      map(() => AuthenticationActions.ssoHasSettled()),
    ),
  );

  /**
   * If no login page is open to show the error, reports that the event failed to open. The login is stored, so "Try
   * again" completes it.
   */
  readonly failWithoutLoginPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.getAuthenticatedPersonFailure),
      filter(() => !isPublicPage(this.requestedUrl()) && !!this.storedLogin.read(this.appName())),
      map(({ error }) => AppCoreActions.initialiseAppFailure({ error })),
    ),
  );

  /**
   * Returns the stored token, unless it has expired, or the user has logged in since it was stored, for example in
   * another tab.
   */
  private readKeptToken(): string | undefined {
    const record = ssoTokenStorage(this.appName());
    const storedToken = record.read() as KeptToken | undefined;
    if (storedToken && !this.user() && Date.now() - storedToken.since < TOKEN_LIFETIME_MS) return storedToken.authToken;
    record.remove();
    return undefined;
  }
}

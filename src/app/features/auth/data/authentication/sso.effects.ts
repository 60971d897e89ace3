import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { SSO_TOKEN_PARAM, withoutSsoToken } from '@core/authentication/sso-token';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { doOn } from '@core/store/do-on';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, map } from 'rxjs';
import { SsoAuthService } from './sso-auth.service';
import { SsoService } from './sso.service';

/** Single sign-on: out to the provider, and back in with its token. */
@Injectable()
export class SsoEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(SsoAuthService);
  private readonly appName = injectAppName();
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly sso = inject(SsoService);
  private readonly toasts = inject(ToastService);
  /**
   * The token from the address. It is taken as soon as the event begins to open, since an expired login that is stored
   * on the device may lead to another address meanwhile.
   */
  private pending: { appName: string; authToken: string } | undefined;

  readonly takeSsoTokenFromUrl$ = doOn([AppCoreActions.initialiseApp], ({ appName }) => {
    // Taken from the navigation, which still waits in its guards: no route is active yet.
    const url = this.router.currentNavigation()?.extractedUrl;
    const authToken = url?.queryParamMap.get(SSO_TOKEN_PARAM);
    if (!authToken) return;
    this.pending = { appName, authToken };
    const shown = this.router.parseUrl(this.location.path(true));
    this.location.replaceState(this.router.serializeUrl(withoutSsoToken(shown)), '', this.location.getState());
  });

  readonly listenForSsoAuthToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      map(() => {
        const { appName, authToken } = this.pending ?? {};
        this.pending = undefined;
        return authToken && appName === this.appName()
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
      // Not abandoned when a login ends, since it makes the next one. The first page waits for the outcome.
      outlivesLogin: true,
      // The start has gone on without this login, and the server takes a token only once.
      canTryAgain: false,
    }),
  );

  readonly ssoSettled$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.exchangeAuthTokenSuccess, AuthenticationApiActions.exchangeAuthTokenFailure),
      map(() => AuthenticationActions.ssoHasSettled()),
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
}

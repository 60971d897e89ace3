import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, switchMap } from 'rxjs';
import { answer } from './answer';

/** The calls of the login, verification and password pages. The pages say what came of them. */
@Injectable()
export class AccountCallsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly eventLeft$ = this.actions$.pipe(ofType(AppCoreActions.initialiseApp));

  readonly checkEmailAddress$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.checkEmailAddress),
      switchMap(({ email }) =>
        this.api
          .checkEmailAddress(this.appName(), email)
          .pipe(
            answer(
              (userEmailInfo) => AuthenticationApiActions.checkEmailAddressSuccess({ userEmailInfo }),
              AuthenticationApiActions.checkEmailAddressFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly submitPasscode$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.submitPasscode),
      switchMap(({ passcode }) =>
        this.api
          .submitPasscode(this.appName(), passcode)
          .pipe(
            answer(
              () => AuthenticationApiActions.submitPasscodeSuccess({ appName: this.appName(), passcode }),
              AuthenticationApiActions.submitPasscodeFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly registerUser$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.registerUser),
      exhaustMap(({ email, password, firstName, lastName }) =>
        this.api
          .register(this.appName(), email, password, firstName, lastName)
          .pipe(
            answer(
              (userAuthInfo) => [
                AuthenticationApiActions.registerUserSuccess({ email, password }),
                AuthenticationApiActions.loginGetTokenSuccess({ appName: this.appName(), userAuthInfo }),
              ],
              AuthenticationApiActions.registerUserFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly requestResetPassword$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.requestResetPassword),
      exhaustMap(({ email }) =>
        this.api
          .submitForgotPassword(this.appName(), email)
          .pipe(
            answer(
              AuthenticationApiActions.requestResetPasswordSuccess,
              AuthenticationApiActions.requestResetPasswordFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly requestVerificationEmail$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.requestVerificationEmail),
      exhaustMap(({ email }) =>
        this.api
          .requestSendVerificationEmail(this.appName(), email)
          .pipe(
            answer(
              AuthenticationApiActions.requestVerificationEmailSuccess,
              AuthenticationApiActions.requestVerificationEmailFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly verifyEmailAddress$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.verifyEmailAddress),
      switchMap(({ token }) =>
        this.api
          .verifyEmailAddress(token)
          .pipe(
            answer(
              AuthenticationApiActions.verifyEmailAddressSuccess,
              AuthenticationApiActions.verifyEmailAddressFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly updatePassword$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.updatePassword),
      exhaustMap(({ uid, token, newPassword }) =>
        this.api
          .updatePassword(uid, newPassword, token)
          .pipe(
            answer(
              AuthenticationApiActions.updatePasswordSuccess,
              AuthenticationApiActions.updatePasswordFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly appIdentityProviders$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.getAppIdentityProviders),
      switchMap(() =>
        this.api
          .getIdentityProviders(this.appName())
          .pipe(
            answer(
              (providers) => AuthenticationApiActions.getAppIdentityProvidersSuccess({ providers }),
              AuthenticationApiActions.getAppIdentityProvidersFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );
}

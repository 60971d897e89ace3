import { inject, Injectable } from '@angular/core';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { retryWithLatinDigits } from '@core/data/writing/retry-with-latin-digits';
import { write } from '@core/data/writing/write';
import { createEffect } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, switchMap, type Observable } from 'rxjs';
import { LoginStep } from '../login/login-step';
import { LoginPageActions } from '../login/login.actions';
import { selectLoginDraft, selectLoginPageState } from '../login/login.selectors';
import { injectLoginActionCreator } from './login-action-creator';

/**
 * Sends the requests of the login, verification and password pages. With `suppressErrorToast`, the page itself shows
 * the failure.
 */
@Injectable()
export class AccountRequestsEffects {
  private readonly api = inject(AuthenticationApiService);
  private readonly createLoginAction = injectLoginActionCreator();
  private readonly store = inject(Store);
  private readonly isVerificationRequired = this.store.selectSignal(
    AuthenticationSelectors.selectIsEmailVerificationRequired,
  );
  private readonly draft = this.store.selectSignal(selectLoginDraft);
  private readonly loginPage = this.store.selectSignal(selectLoginPageState);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly user = this.store.selectSignal(AuthenticationSelectors.selectUser);

  readonly checkEmailAddress$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.checkEmailAddress],
      read: ({ email }, appName) =>
        this.api
          .checkEmailAddress(appName, email)
          .pipe(map((userEmailInfo) => AuthenticationApiActions.checkEmailAddressSuccess({ userEmailInfo }))),
      failure: AuthenticationApiActions.checkEmailAddressFailure,
      suppressErrorToast: true,
      // No further retries after those of `authRetryInterceptor`: the user can submit the e-mail address again.
      canTryAgain: false,
    }),
  );

  readonly submitPasscode$ = createEffect(() =>
    write({
      on: [AuthenticationActions.submitPasscode],
      send: ({ passcode }, appName) =>
        retryWithLatinDigits(passcode, (code) => this.api.submitPasscode(appName, code)).pipe(
          map(() => AuthenticationApiActions.submitPasscodeSuccess({ appName, passcode })),
        ),
      failure: AuthenticationApiActions.submitPasscodeFailure,
      suppressErrorToast: true,
    }),
  );

  readonly registerUser$ = createEffect(() =>
    write({
      on: [AuthenticationActions.registerUser],
      send: ({ email, password, firstName, lastName }, appName) =>
        this.api
          .register(appName, email, password, firstName, lastName)
          .pipe(
            mergeMap((userAuthInfo) => [
              AuthenticationApiActions.registerUserSuccess({ email, password }),
              this.createLoginAction(appName, userAuthInfo),
            ]),
          ),
      failure: AuthenticationApiActions.registerUserFailure,
      suppressErrorToast: true,
    }),
  );

  readonly requestResetPassword$ = createEffect(() =>
    write({
      on: [AuthenticationActions.requestResetPassword],
      canResend: true,
      send: ({ email }, appName) =>
        this.api
          .submitForgotPassword(appName, email)
          .pipe(map(() => AuthenticationApiActions.requestResetPasswordSuccess())),
      failure: AuthenticationApiActions.requestResetPasswordFailure,
    }),
  );

  readonly requestVerificationEmail$ = createEffect(() =>
    write({
      on: [AuthenticationActions.requestVerificationEmail],
      canResend: true,
      send: ({ email }, appName) =>
        this.api
          .isEmailAddressVerified(appName, email)
          .pipe(
            switchMap((isVerified) =>
              isVerified
                ? this.continueLogin(email)
                : this.api
                    .requestSendVerificationEmail(appName, email)
                    .pipe(map(() => AuthenticationApiActions.requestVerificationEmailSuccess())),
            ),
          ),
      failure: AuthenticationApiActions.requestVerificationEmailFailure,
    }),
  );

  readonly verifyEmailAddress$ = createEffect(() =>
    write({
      on: [AuthenticationActions.verifyEmailAddress],
      key: ({ token }) => token,
      send: ({ token }, appName) =>
        this.api.verifyEmailAddress(token).pipe(
          mergeMap(() => this.isLoginVerified(appName)),
          map((isForLogin) => AuthenticationApiActions.verifyEmailAddressSuccess({ isForLogin })),
        ),
      failure: AuthenticationApiActions.verifyEmailAddressFailure,
    }),
  );

  /**
   * Continues the login once the user's e-mail address is verified, which may happen in another tab or on another
   * device.
   */
  readonly checkEmailVerification$ = createEffect(() =>
    readLatest({
      on: [LoginPageActions.enterPage, LoginPageActions.comeToFront],
      until: [LoginPageActions.leavePage],
      read: (_, appName) => {
        const email = this.person()?.email ?? this.draft()?.email;
        if (!this.isAwaitingVerification() || !email) return EMPTY;
        return this.api.isEmailAddressVerified(appName, email).pipe(
          filter(Boolean),
          switchMap(() => this.continueLogin(email)),
        );
      },
      failure: AuthenticationApiActions.verifyEmailAddressFailure,
      suppressErrorToast: true,
    }),
  );

  readonly updatePassword$ = createEffect(() =>
    write({
      on: [AuthenticationActions.updatePassword],
      send: ({ uid, token, newPassword }) =>
        this.api
          .updatePassword(uid, newPassword, token)
          .pipe(map(() => AuthenticationApiActions.updatePasswordSuccess())),
      failure: AuthenticationApiActions.updatePasswordFailure,
    }),
  );

  readonly appIdentityProviders$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.getAppIdentityProviders],
      read: (_, appName) =>
        this.api
          .getIdentityProviders(appName)
          .pipe(map((providers) => AuthenticationApiActions.getAppIdentityProvidersSuccess({ providers }))),
      failure: AuthenticationApiActions.getAppIdentityProvidersFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
    }),
  );

  /**
   * Emits whether the user who is logging in has now verified their e-mail address. The verification link that the user
   * opened may have been for another address.
   */
  private isLoginVerified(appName: string): Observable<boolean> {
    const person = this.isVerificationRequired() ? this.person() : undefined;
    return person ? this.api.isEmailAddressVerified(appName, person.email) : of(false);
  }

  private isAwaitingVerification(): boolean {
    return this.loginPage()?.loginStep === LoginStep.VerifyEmail;
  }

  /**
   * Completes a login that awaited verification, or continues with the login form. Does nothing if the user has reached
   * another step before the response.
   */
  private continueLogin(email: string): Observable<Action> {
    if (!this.isAwaitingVerification()) return EMPTY;
    return of(
      this.user()
        ? AuthenticationApiActions.verifyEmailAddressSuccess({ isForLogin: true })
        : AuthenticationActions.checkEmailAddress({ email }),
    );
  }
}

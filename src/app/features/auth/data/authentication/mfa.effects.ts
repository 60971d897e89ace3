import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, takeUntil } from 'rxjs';
import { LoginStep } from '../login/login-step';
import { LoginPageActions } from '../login/login.actions';
import { selectLoginPageState } from '../login/login.selectors';
import { MfaApiService } from '../mfa-api.service';
import { loginAwaitingCode } from './login-awaiting-code';

@Injectable()
export class MfaEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MfaApiService);
  private readonly appName = injectAppName();
  /** Used to ignore responses that belong to an earlier login, because the current login needs its own code. */
  private readonly login = inject(CurrentLoginService);
  private readonly store = inject(Store);
  private readonly isPasscodeRequired = this.store.selectSignal(AuthenticationSelectors.selectIsPasscodeRequired);
  private readonly isMfaRequired = this.store.selectSignal(AuthenticationSelectors.selectIsMfaRequired);
  private readonly loginPage = this.store.selectSignal(selectLoginPageState);
  /**
   * Emits when the server accepts a code. This cancels other pending attempts to enter a code, because their late
   * responses would take the user away from the current step.
   */
  private readonly codeAccepted$ = this.actions$.pipe(
    ofType(AuthenticationApiActions.mfaCalibrateSuccess, AuthenticationApiActions.mfaValidateSuccess),
  );

  readonly checkRequiresPasscodeAfterMfa$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        AuthenticationActions.mfaDismissPrompt,
        AuthenticationApiActions.mfaCalibrateSuccess,
        AuthenticationApiActions.mfaValidateSuccess,
      ),
      map(() => {
        // If the server requires a second factor, the user must set one up, even after dismissing the prompt.
        if (this.isMfaRequired()) return AuthenticationActions.mfaGoToSetupStep();
        return LoginPageActions.goToLoginStep({
          loginStep: this.isPasscodeRequired() ? LoginStep.EnterPasscode : LoginStep.Loading,
        });
      }),
    ),
  );

  readonly goToStepOnSendEmailSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.mfaSendEmailSuccess),
      // If the code was requested twice, the user may be at a later step when the second response arrives.
      filter(() => this.loginPage()?.loginStep === LoginStep.MfaPromptEmail),
      map(() => AuthenticationActions.mfaGoToEmailValidateStep()),
    ),
  );

  /**
   * After a reload, asks for the code that was already e-mailed, because sending a new code would invalidate it.
   */
  readonly resumeEmailValidation$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.loginSuccess),
      filter(
        () => this.loginPage()?.loginStep === LoginStep.MfaPromptEmail && !!loginAwaitingCode(this.appName()).read(),
      ),
      map(() => AuthenticationActions.mfaGoToEmailValidateStep()),
    ),
  );

  readonly mfaGetQrCodeOnLogin$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.loginSuccess),
      filter(() => this.loginPage()?.loginStep === LoginStep.MfaSetup),
      map(() => AuthenticationActions.mfaGetQr()),
    ),
  );

  readonly mfaGetQrCodeOnGoToSetupStep$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.mfaGoToSetupStep),
      map(() => AuthenticationActions.mfaGetQr()),
    ),
  );

  readonly mfaSendEmail$ = createEffect(() =>
    write({
      on: [AuthenticationActions.mfaSendEmail],
      canResend: true,
      send: (_, appName) => this.api.sendEmail(appName).pipe(map(() => AuthenticationApiActions.mfaSendEmailSuccess())),
      failure: AuthenticationApiActions.mfaSendEmailFailure,
    }),
  );

  readonly mfaGetQrCode$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.mfaGetQr],
      read: (_, appName) =>
        this.api.getQr(appName).pipe(map((mfaQrCode) => AuthenticationApiActions.mfaGetQrSuccess({ mfaQrCode }))),
      failure: AuthenticationApiActions.mfaGetQrFailure,
    }),
  );

  readonly mfaCalibrate$ = createEffect(() =>
    write({
      on: [AuthenticationActions.mfaCalibrate],
      canResend: true,
      send: ({ mfaCode }, appName) =>
        this.api.calibrate(appName, mfaCode).pipe(
          takeUntil(this.codeAccepted$),
          filter(this.login.createUnchangedCheck()),
          map(({ otp_signature }) => AuthenticationApiActions.mfaCalibrateSuccess({ otpSignature: otp_signature })),
        ),
      failure: AuthenticationApiActions.mfaCalibrateFailure,
    }),
  );

  readonly mfaValidate$ = createEffect(() =>
    write({
      on: [AuthenticationActions.mfaValidate],
      canResend: true,
      send: ({ mfaCode, mfaTrust }, appName) =>
        this.api.validate(appName, mfaCode, mfaTrust).pipe(
          takeUntil(this.codeAccepted$),
          filter(this.login.createUnchangedCheck()),
          map(({ otp_signature }) => AuthenticationApiActions.mfaValidateSuccess({ otpSignature: otp_signature })),
        ),
      failure: AuthenticationApiActions.mfaValidateFailure,
    }),
  );
}

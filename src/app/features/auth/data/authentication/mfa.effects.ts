import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, map, switchMap } from 'rxjs';
import { LoginStep } from '../login/login-step';
import { LoginPageActions } from '../login/login.actions';
import { selectLoginPageState } from '../login/login.selectors';
import { MfaApiService } from '../mfa-api.service';
import { answer } from './answer';

/** The multi-factor steps of a login. */
@Injectable()
export class MfaEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MfaApiService);
  private readonly appName = injectAppName();
  private readonly store = inject(Store);
  private readonly isPasscodeRequired = this.store.selectSignal(AuthenticationSelectors.selectIsPasscodeRequired);
  private readonly isMfaRequired = this.store.selectSignal(AuthenticationSelectors.selectIsMfaRequired);
  private readonly loginPage = this.store.selectSignal(selectLoginPageState);
  private readonly loginChanged$ = inject(AuthenticationFacadeService).loginChanged$;

  readonly checkRequiresPasscodeAfterMfa$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        AuthenticationActions.mfaDismissPrompt,
        AuthenticationApiActions.mfaCalibrateSuccess,
        AuthenticationApiActions.mfaValidateSuccess,
      ),
      map(() => {
        // Declining the offer is no way round a check that the server demands.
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
    this.actions$.pipe(
      ofType(AuthenticationActions.mfaSendEmail),
      exhaustMap(() =>
        this.api
          .sendEmail(this.appName())
          .pipe(
            answer(
              AuthenticationApiActions.mfaSendEmailSuccess,
              AuthenticationApiActions.mfaSendEmailFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );

  readonly mfaGetQrCode$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.mfaGetQr),
      switchMap(() =>
        this.api
          .getQr(this.appName())
          .pipe(
            answer(
              (mfaQrCode) => AuthenticationApiActions.mfaGetQrSuccess({ mfaQrCode }),
              AuthenticationApiActions.mfaGetQrFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );

  // A code works once: a second tap would drop the acceptance of the first, and be refused itself.
  readonly mfaCalibrate$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.mfaCalibrate),
      exhaustMap(({ mfaCode }) =>
        this.api
          .calibrate(this.appName(), mfaCode)
          .pipe(
            answer(
              ({ otp_signature }) => AuthenticationApiActions.mfaCalibrateSuccess({ otpSignature: otp_signature }),
              AuthenticationApiActions.mfaCalibrateFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );

  readonly mfaValidate$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.mfaValidate),
      exhaustMap(({ mfaCode, mfaTrust }) =>
        this.api
          .validate(this.appName(), mfaCode, mfaTrust)
          .pipe(
            answer(
              ({ otp_signature }) => AuthenticationApiActions.mfaValidateSuccess({ otpSignature: otp_signature }),
              AuthenticationApiActions.mfaValidateFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );
}

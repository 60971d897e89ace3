import { isNetworkOrServerError } from '@core/api/http/http-status';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { createReducer, on } from '@ngrx/store';
import { LoginStep } from './login-step';
import { LoginPageActions, PasswordResetPageActions } from './login.actions';
import type { LoginPageState, LoginState } from './login.selectors';
import { stepAfterEmailCheck, stepAfterLogin } from './next-login-step';

function changePage(state: LoginState, change: Partial<LoginPageState>): LoginState {
  return state.loginPageState ? { ...state, loginPageState: { ...state.loginPageState, ...change } } : state;
}

function goTo(loginStep: LoginStep) {
  return (state: LoginState) => changePage(state, { loginStep });
}

function setPasswordResetSubmitting(submitting: boolean) {
  return (state: LoginState): LoginState =>
    state.passwordResetPageState ? { ...state, passwordResetPageState: { submitting } } : state;
}

export const loginReducer = createReducer<LoginState>(
  {},
  on(LoginPageActions.enterPage, (state, { loginStep }) => ({
    ...state,
    loginPageState: { loginStep, passwordVisible: false, hasHitServerError: false },
  })),
  on(LoginPageActions.leavePage, (state) => ({
    ...state,
    loginPageState: undefined,
    draft: state.loginPageState?.hasHitServerError ? state.draft : undefined,
  })),
  on(LoginPageActions.goToLoginStep, (state, { loginStep }) => changePage(state, { loginStep })),
  on(LoginPageActions.togglePasswordVisibility, (state) =>
    changePage(state, { passwordVisible: !state.loginPageState?.passwordVisible }),
  ),

  on(AuthenticationActions.checkEmailAddress, (state, { email }) =>
    email === state.draft?.email ? state : { ...state, draft: { email } },
  ),
  on(AuthenticationActions.registerUser, (state, { email, firstName, lastName }) => ({
    ...state,
    draft: { email, firstName, lastName },
  })),
  on(AuthenticationApiActions.checkEmailAddressSuccess, (state, { userEmailInfo }) =>
    changePage(state, { loginStep: stepAfterEmailCheck(userEmailInfo) }),
  ),
  on(AuthenticationApiActions.loginSuccess, (state, outcome) =>
    changePage(state, { loginStep: stepAfterLogin(outcome) }),
  ),
  on(
    AuthenticationApiActions.checkEmailAddressFailure,
    AuthenticationApiActions.loginFailure,
    AuthenticationApiActions.registerUserFailure,
    (state, { error }) => changePage(state, { hasHitServerError: isNetworkOrServerError(error) }),
  ),
  on(AuthenticationApiActions.getAuthenticatedPersonFailure, (state) => changePage(state, { hasHitServerError: true })),
  on(AuthenticationActions.completed, goTo(LoginStep.Loading)),
  on(...LOGIN_ENDED, (state) => ({
    ...changePage(setPasswordResetSubmitting(false)(state), {
      loginStep: LoginStep.CheckEmail,
      passwordVisible: false,
      mfaQrCode: undefined,
    }),
    draft: undefined,
  })),

  on(AuthenticationActions.mfaGoToSetupStep, goTo(LoginStep.MfaSetup)),
  on(AuthenticationActions.mfaGoToCalibrateStep, goTo(LoginStep.MfaCalibrate)),
  on(AuthenticationActions.mfaGoToEmailValidateStep, goTo(LoginStep.MfaEmailValidate)),
  on(AuthenticationActions.mfaGetQr, (state) => changePage(state, { mfaQrFailed: false })),
  on(AuthenticationApiActions.mfaGetQrFailure, (state) => changePage(state, { mfaQrFailed: true })),
  on(AuthenticationApiActions.mfaGetQrSuccess, (state, { mfaQrCode }) => changePage(state, { mfaQrCode })),

  on(PasswordResetPageActions.enterPage, (state) => ({ ...state, passwordResetPageState: { submitting: false } })),
  on(PasswordResetPageActions.leavePage, (state) => ({ ...state, passwordResetPageState: undefined })),
  on(AuthenticationActions.updatePassword, setPasswordResetSubmitting(true)),
  on(
    AuthenticationApiActions.updatePasswordSuccess,
    AuthenticationApiActions.updatePasswordFailure,
    setPasswordResetSubmitting(false),
  ),
);

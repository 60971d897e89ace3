import type { MfaQrCode } from '@core/authentication/mfa.model';
import { createSelector } from '@ngrx/store';
import type { LoginStep } from './login-step';

export const LOGIN_FEATURE_KEY = 'login';

export interface LoginPageState {
  loginStep: LoginStep;
  passwordVisible: boolean;
  mfaQrCode?: MfaQrCode;
  mfaQrFailed?: boolean;
  /** Set if the server has failed or could not be reached. The page shows the failure until the user starts again. */
  hasHitServerError: boolean;
}

/** The last submitted values, without the password. */
export interface LoginDraft {
  email: string;
  firstName?: string;
  lastName?: string;
}

export interface PasswordResetPageState {
  submitting: boolean;
}

/** Each page's state exists only while the page is open. */
export interface LoginState {
  loginPageState?: LoginPageState;
  passwordResetPageState?: PasswordResetPageState;
  /** Kept for the next visit to the page only if the server failed, so that the user need not type the values again. */
  draft?: LoginDraft;
}

// The slice may be missing: effects that run on every page read it before a login page has registered it.
const selectLogin = (state: { [LOGIN_FEATURE_KEY]?: LoginState }) => state[LOGIN_FEATURE_KEY];

export const selectLoginPageState = createSelector(selectLogin, (login) => login?.loginPageState);
export const selectLoginDraft = createSelector(selectLogin, (login) => login?.draft);
export const selectPasswordResetPageState = createSelector(selectLogin, (login) => login?.passwordResetPageState);

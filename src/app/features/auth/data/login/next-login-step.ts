import type { AppSettings } from '@core/app/app-settings.model';
import type { UserAuthInfo, UserEmailInfo } from '@core/authentication/authentication.model';
import { LoginStep } from './login-step';

export interface LoginOutcome {
  userAuthInfo: Pick<UserAuthInfo, 'user' | 'meta'>;
  hasDismissedMfa?: boolean;
  appSettings?: Pick<AppSettings, 'mfa_security'>;
  isPasscodeRequired: boolean;
}

export function entryStep(required: { login: boolean; passcode: boolean; verification: boolean }): LoginStep {
  if (required.login) return LoginStep.CheckEmail;
  if (required.passcode) return LoginStep.EnterPasscode;
  return required.verification ? LoginStep.VerifyEmail : LoginStep.CheckEmail;
}

export function stepAfterEmailCheck({ can_login, can_register, valid_email }: UserEmailInfo): LoginStep {
  if (can_login) return valid_email ? LoginStep.Login : LoginStep.VerifyEmail;
  return can_register ? LoginStep.Register : LoginStep.AccessDenied;
}

/** Returns the next missing step, in this order: verified address, second factor, passcode. */
export function stepAfterLogin(outcome: LoginOutcome): LoginStep {
  if (!outcome.userAuthInfo.user.valid_email) return LoginStep.VerifyEmail;
  return mfaStep(outcome) ?? (outcome.isPasscodeRequired ? LoginStep.EnterPasscode : LoginStep.Loading);
}

// If the access rules require a second factor, this function must return a step in which the user enters it. Otherwise,
// the user couldn't continue.
function mfaStep({ userAuthInfo: { meta }, appSettings, hasDismissedMfa }: LoginOutcome): LoginStep | undefined {
  const security = appSettings?.mfa_security;
  if (meta.has_mfa_device) return meta.mfa_required ? LoginStep.MfaValidate : undefined;
  if (security === 'password' && !hasDismissedMfa) return LoginStep.MfaPromptOptional;
  if (meta.mfa_required) return security === 'email' ? LoginStep.MfaPromptEmail : LoginStep.MfaSetup;
  return security === 'authenticator' && !hasDismissedMfa ? LoginStep.MfaSetup : undefined;
}

import { describe, expect, it } from 'vitest';
import { LoginStep } from './login-step';
import { stepAfterEmailCheck, stepAfterLogin } from './next-login-step';

describe('the step after the e-mail check', () => {
  it.each([
    [true, true, true, LoginStep.Login],
    [true, false, false, LoginStep.VerifyEmail],
    [false, true, false, LoginStep.Register],
    [false, false, true, LoginStep.AccessDenied],
  ])('for can_login %s, can_register %s and valid_email %s', (can_login, can_register, valid_email, step) => {
    expect(stepAfterEmailCheck({ can_login, can_register, valid_email })).toBe(step);
  });
});

describe('the step after a login', () => {
  it.each([
    ['hide', '', LoginStep.Loading],
    ['hide', 'passcode', LoginStep.EnterPasscode],
    ['hide', 'required device passcode', LoginStep.MfaValidate],
    ['hide', 'required device unverified', LoginStep.VerifyEmail],
    ['password', 'passcode', LoginStep.MfaPromptOptional],
    ['password', 'dismissed', LoginStep.Loading],
    ['password', 'device', LoginStep.Loading],
    ['email', '', LoginStep.Loading],
    ['email', 'required', LoginStep.MfaPromptEmail],
    ['authenticator', 'required', LoginStep.MfaSetup],
    ['authenticator', 'dismissed', LoginStep.Loading],
    // In these cases, the access rules require a second factor, so the "loading" step would never end.
    ['authenticator', '', LoginStep.MfaSetup],
    ['hide', 'required', LoginStep.MfaSetup],
    ['password', 'required dismissed', LoginStep.MfaSetup],
  ] as const)('for mfa_security "%s" and the state "%s"', (mfa_security, state, step) => {
    const outcome = {
      appSettings: { mfa_security },
      hasDismissedMfa: state.includes('dismissed'),
      isPasscodeRequired: state.includes('passcode'),
      userAuthInfo: {
        user: { username: 'maya', valid_email: !state.includes('unverified') },
        meta: { mfa_required: state.includes('required'), has_mfa_device: state.includes('device') },
      },
    };
    expect(stepAfterLogin(outcome)).toBe(step);
  });
});

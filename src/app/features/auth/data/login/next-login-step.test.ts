import { describe, expect, it } from 'vitest';
import { LoginStep } from './login-step';
import { stepAfterEmailCheck, stepAfterLogin } from './next-login-step';

describe('the step after the e-mail check', () => {
  it.each([
    [true, true, true, LoginStep.Login],
    [true, false, false, LoginStep.VerifyEmail],
    [false, true, false, LoginStep.Register],
    [false, false, true, LoginStep.AccessDenied],
  ])('may log in: %s, may register: %s, verified: %s', (can_login, can_register, valid_email, step) => {
    expect(stepAfterEmailCheck({ can_login, can_register, valid_email })).toBe(step);
  });
});

describe('the step after a login', () => {
  it.each([
    ['hide', '', LoginStep.Loading],
    ['hide', 'passcode', LoginStep.EnterPasscode],
    ['hide', 'demanded device passcode', LoginStep.MfaValidate],
    ['hide', 'demanded device unverified', LoginStep.VerifyEmail],
    ['password', 'passcode', LoginStep.MfaPromptOptional],
    ['password', 'dismissed', LoginStep.Loading],
    ['password', 'device', LoginStep.Loading],
    ['email', '', LoginStep.Loading],
    ['email', 'demanded', LoginStep.MfaPromptEmail],
    ['authenticator', 'demanded', LoginStep.MfaSetup],
    ['authenticator', 'dismissed', LoginStep.Loading],
    // In these three, the access rules keep the user out without a second factor, so a spinner would never end.
    ['authenticator', '', LoginStep.MfaSetup],
    ['hide', 'demanded', LoginStep.MfaSetup],
    ['password', 'demanded dismissed', LoginStep.MfaSetup],
  ] as const)('%s: %s', (mfa_security, facts, step) => {
    const outcome = {
      appSettings: { mfa_security },
      hasDismissedMfa: facts.includes('dismissed'),
      isPasscodeRequired: facts.includes('passcode'),
      userAuthInfo: {
        user: { username: 'maya', valid_email: !facts.includes('unverified') },
        meta: { mfa_required: facts.includes('demanded'), has_mfa_device: facts.includes('device') },
      },
    };
    expect(stepAfterLogin(outcome)).toBe(step);
  });
});

import { newLogin } from '@testing/logins';
import { describe, expect, it } from 'vitest';
import { accessRequirements, type AccessSettings, type Visitor } from './access-rules';

const OPEN: AccessSettings = {
  privacy: 'public',
  toggle_passcode: false,
  email_validation: false,
  mfa_security: 'hide',
};
const user = { userAuthInfo: newLogin('t') };
const unverified = { userAuthInfo: { ...newLogin('t'), user: { username: 'maya', valid_email: false } } };

describe('accessRequirements', () => {
  it.each<[string, Partial<AccessSettings>, Visitor, string[]]>([
    ['a visitor of a public event', { mfa_security: 'authenticator', email_validation: true }, {}, []],
    ['a visitor of a private event', { privacy: 'private' }, {}, ['login', 'mfa']],
    ['a user of a secure event', { privacy: 'secure' }, user, []],
    ['a user without the passcode', { toggle_passcode: true }, user, ['passcode']],
    ['a visitor with the passcode', { toggle_passcode: true }, { hasPasscode: true }, []],
    ['an unverified address', { email_validation: true }, unverified, ['emailVerification']],
    ['an unverified address if the event requires no verification', {}, unverified, []],
    [
      'a second factor that the server requires',
      {},
      { userAuthInfo: newLogin('t', { mfa_required: true }), hasDismissedMfa: true },
      ['mfa'],
    ],
    ['e-mailed codes that the server does not require', { mfa_security: 'email' }, user, []],
    ['an event without a setting for the second factor', { mfa_security: undefined }, user, []],
    ['an unknown second factor', { mfa_security: '' as 'hide' }, user, []],
    ['an optional second factor', { mfa_security: 'password' }, user, ['mfa']],
    [
      'an optional second factor whose prompt was dismissed',
      { mfa_security: 'password' },
      { ...user, hasDismissedMfa: true },
      [],
    ],
    [
      'an optional second factor that is set up already',
      { mfa_security: 'authenticator' },
      { userAuthInfo: newLogin('t', { has_mfa_device: true }) },
      [],
    ],
  ])('returns the missing steps for %s', (_, settings, visitor, expected) => {
    const required = Object.entries(accessRequirements({ ...OPEN, ...settings }, visitor));
    expect(required.filter(([, holds]) => holds).map(([name]) => name)).toEqual(expected);
  });
});

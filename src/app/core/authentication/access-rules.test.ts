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
    ['an unverified address where none is asked for', {}, unverified, []],
    ['a demanded check', {}, { userAuthInfo: newLogin('t', { mfa_required: true }), hasDismissedMfa: true }, ['mfa']],
    ['e-mailed codes, not demanded', { mfa_security: 'email' }, user, []],
    ['no word of a second factor', { mfa_security: undefined }, user, []],
    ['an unknown second factor', { mfa_security: '' as 'hide' }, user, []],
    ['the optional prompt', { mfa_security: 'password' }, user, ['mfa']],
    ['the dismissed prompt', { mfa_security: 'password' }, { ...user, hasDismissedMfa: true }, []],
    [
      'a trusted device',
      { mfa_security: 'authenticator' },
      { userAuthInfo: newLogin('t', { has_mfa_device: true }) },
      [],
    ],
  ])('%s', (_, settings, visitor, expected) => {
    const required = Object.entries(accessRequirements({ ...OPEN, ...settings }, visitor));
    expect(required.filter(([, holds]) => holds).map(([name]) => name)).toEqual(expected);
  });
});

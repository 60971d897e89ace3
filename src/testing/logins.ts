import type { UserAuthInfo } from '@core/authentication/authentication.model';

/** Returns the complete credentials of a logged-in user. The refresh token is "{token}-refresh". */
export function newLogin(token: string, meta: Partial<UserAuthInfo['meta']> = {}): UserAuthInfo {
  return {
    user: { username: 'maya@example.org', valid_email: true },
    auth: { token, refresh_token: `${token}-refresh`, iat: 0, exp: 0, firebase_token: 'f', ably_channel: 'c' },
    meta: { mfa_required: false, has_mfa_device: false, ...meta },
  };
}

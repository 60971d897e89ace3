import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { isIssuedBy } from './issued-by';

/**
 * Proves that the user has passed two-factor authentication on this device. The signature is sent only to the server
 * that issued it.
 */
export interface StoredOtpSignature {
  otp_signature: string;
  api_url: string;
}

type StoredLogin = { auth?: { refresh_token?: string } } | undefined;

/**
 * Returns the signature stored for an event or, if there is none, for the portal that opened the event. But the
 * portal's signature takes precedence if the portal has passed its login on to the event. The two logins then have the
 * same refresh token.
 */
export function findOtpSignature(
  read: (key: string) => unknown,
  apiUrl: string,
  app: string,
  portal = app,
): string | undefined {
  const [login, portalLogin] = [app, portal].map(
    (event) => read(AUTH_STORAGE_KEYS.appUserAuthInfo(event)) as StoredLogin,
  );
  const isHandedOver = !!login && login.auth?.refresh_token === portalLogin?.auth?.refresh_token;
  for (const event of isHandedOver ? [portal, app] : [app, portal]) {
    const record = read(AUTH_STORAGE_KEYS.otpSignature(event));
    // Earlier versions stored only the signature, as a plain string.
    if (typeof record === 'string') return record;
    const { otp_signature, api_url } = (record ?? {}) as Partial<StoredOtpSignature>;
    if (otp_signature && isIssuedBy(apiUrl, { api_url })) return otp_signature;
  }
  return undefined;
}

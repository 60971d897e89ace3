import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { isIssuedBy } from './issued-by';

/** Proves that this device has passed the second factor. Like the login, it goes only to the server that gave it. */
export interface StoredOtpSignature {
  otp_signature: string;
  api_url: string;
}

type StoredLogin = { auth?: { refresh_token?: string } } | undefined;

/**
 * What the device has stored for an event, or else for the portal that has led there. A login that the portal has handed
 * over, and with which it shares its refresh token, is proved by the portal's.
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
    // Earlier versions stored the signature alone, as a text.
    if (typeof record === 'string') return record;
    const { otp_signature, api_url } = (record ?? {}) as Partial<StoredOtpSignature>;
    if (otp_signature && isIssuedBy(apiUrl, { api_url })) return otp_signature;
  }
  return undefined;
}

import { AUTH_STORAGE_KEYS } from '../storage/auth-storage-keys';
import { isGivenBy } from './given-by';

/** Proves that this device has passed the second factor. Like the login, it goes only to the server that gave it. */
export interface StoredSignature {
  otp_signature: string;
  api_url: string;
}

/** What the device has stored for an event, or else for the portal that has led there. */
export function findSignature(
  read: (key: string) => unknown,
  apiUrl: string,
  events: [app: string, portal: string | undefined],
): string | undefined {
  for (const event of events) {
    const record = event && read(AUTH_STORAGE_KEYS.otpSignature(event));
    // Earlier versions stored the signature alone, as a text.
    if (typeof record === 'string') return record;
    const { otp_signature, api_url } = (record ?? {}) as Partial<StoredSignature>;
    if (otp_signature && isGivenBy(apiUrl, { api_url })) return otp_signature;
  }
  return undefined;
}

import type { NotificationPreferenceEnum, WireValue } from '@core/api/models/api-models';

/** The result of a login, which is also stored on the device. */
export interface UserAuthInfo {
  user: AuthUser;
  auth: AuthTokens;
  meta: { mfa_required: boolean; has_mfa_device: boolean };
}

export interface AuthUser {
  username: string;
  valid_email: boolean;
}

export interface AuthTokens {
  token: string;
  refresh_token?: string | null;
  /** Seconds since the epoch, on the server's clock. */
  iat: number;
  /** Seconds since the epoch; shifted to the device's clock on receipt. */
  exp: number;
  download_token?: string;
  download_token_expiry?: string;
  firebase_token: string;
  /** The name of the user's private realtime channel. Absent if the user has no such channel. */
  ably_channel?: string;
}

/** The logged-in user's own person record. */
export interface AuthenticatedPerson {
  id: number;
  /** The account id, a different number from the person id. */
  user: number;
  title: string;
  first_name: string;
  last_name: string;
  pronouns: string;
  job_title: string;
  company: string;
  about: string;
  website: string;
  address: string;
  location: string;
  app_picture: string | null;
  email: string;
  show_email: boolean;
  phone: string;
  show_phone: boolean;
  peoplegroups: number[];
  personal_agenda: number[];
  attending_in_person: boolean;
  mute_feedposts_from: number[];
  in_app_notification_preference: WireValue<typeof NotificationPreferenceEnum>;
  receive_automated_emails: boolean;
  badge_code: string;
  show_in_people_modules: boolean;
  chat_enabled: boolean;
  accepts_video_calls: boolean;
  meeting_booking_enabled: boolean;
  meeting_booking_allowed: boolean;
  business_cards_enabled: boolean;
  can_exchange_business_cards: boolean;
}

export interface UserEmailInfo {
  can_login: boolean;
  can_register: boolean;
  valid_email: boolean;
}

export interface IdentityProvider {
  id: number;
  label: string;
  override_login_prompt?: string | null;
  logo_image?: { image_url: string } | null;
  login_url: string;
}

/** Maps an event's url name to `true` if the server has accepted the event's passcode on this device. */
export type PasscodeTokens = Record<string, boolean>;

/** The response to a token refresh: a new token, its times of issue and expiry, and any other renewed fields. */
export type RefreshedTokens = Pick<AuthTokens, 'token' | 'iat' | 'exp'> & Partial<AuthTokens>;

export interface DownloadToken {
  token: string;
  expires: string;
}

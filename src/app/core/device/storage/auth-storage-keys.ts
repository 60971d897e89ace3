/** The storage keys of an event's login records. */
export const AUTH_STORAGE_KEYS = {
  mfaDismissed: (app: string) => `${app}-mfa-dismissed`,
  mfaDismissedForever: (app: string) => `${app}-mfa-dismissed-forever`,
  appUserAuthInfo: (app: string) => `${app}-auth-info`,
  /** Set if the login is missing because the server has rejected it, and not because of a logout. */
  loginRejected: (app: string) => `${app}-login-refused`,
  otpSignature: (app: string) => `${app}-otp-signature`,
  /** The sign-in to the presence database. */
  presence: (app: string) => `${app}-presence`,
  /** Unsaved drafts. Each tab has its own. */
  drafts: (app: string) => `${app}-drafts`,
};

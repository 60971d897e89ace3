/** Where an event's login records are kept on the device. */
export const AUTH_STORAGE_KEYS = {
  mfaDismissed: (app: string) => `${app}-mfa-dismissed`,
  mfaDismissedForever: (app: string) => `${app}-mfa-dismissed-forever`,
  appUserAuthInfo: (app: string) => `${app}-auth-info`,
  /** Tells a login that is missing since the server refused it from one that was logged out. */
  loginRejected: (app: string) => `${app}-login-refused`,
  otpSignature: (app: string) => `${app}-otp-signature`,
  /** The sign-in to the presence database. */
  presence: (app: string) => `${app}-presence`,
  /** What has been typed and not saved. Each tab keeps its own. */
  drafts: (app: string) => `${app}-drafts`,
};

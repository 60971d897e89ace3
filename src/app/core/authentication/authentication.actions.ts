import type { AppSettings } from '@core/app/app-settings.model';
import { createAction, createActionGroup, emptyProps, props } from '@ngrx/store';
import type {
  AuthenticatedPerson,
  DownloadToken,
  IdentityProvider,
  PasscodeTokens,
  UserAuthInfo,
  UserEmailInfo,
} from './authentication.model';
import type { MfaQrCode } from './mfa.model';

// These actions carry passwords, passcodes and tokens: never log them or pass them to error reporting.

export const AuthenticationActions = {
  ...createActionGroup({
    source: 'Authentication',
    events: {
      Login: props<{ email: string; password: string }>(),
      /**
       * Set `staysInPortal` for the buttons "Cancel" on the login page and "Decline" below the terms. They log the user
       * out of this event, but not out of the portal that opened the event.
       */
      Logout: (props: { staysInPortal?: boolean } = {}) => props,
      /** Ends an incomplete login. The user continues as a visitor. */
      'Give Up Login': emptyProps(),
      /**
       * Dispatched when the login page opens for a user who still has to pass two-factor authentication, such as after
       * single sign-on.
       */
      'Resume Login': emptyProps(),
      /** Set `app` to store the login for another event. The current login then stays the same. */
      'Set User Auth Info': props<{ userAuthInfo: UserAuthInfo; app?: string }>(),
      'Check Email Address': props<{ email: string }>(),
      'Refresh Authenticated Person': props<{ appName: string }>(),
      'Refresh Download Token': emptyProps(),
      'Patch Authenticated Person': props<{ patch: Partial<AuthenticatedPerson> }>(),
      'Set Anonymous Token': props<{ anonymousToken: string }>(),
      'Initialise Persisted Auth Data Success': props<{
        appName: string;
        userAuthInfo?: UserAuthInfo;
        passcodeTokens?: PasscodeTokens;
        anonymousToken?: string;
        hasDismissedMfa?: boolean;
        otpSignature?: string;
        redirectUrl?: string;
        askedBy?: string;
      }>(),
      'Submit Passcode': props<{ passcode: string }>(),
      'Request Reset Password': props<{ email: string }>(),
      'Request Verification Email': props<{ email: string }>(),
      'Register User': props<{ email: string; password: string; firstName: string; lastName: string }>(),
      'Verify Email Address': props<{ token: string }>(),
      'Update Password': props<{ uid: string | null; token: string | null; newPassword: string }>(),
      'Get App Identity Providers': emptyProps(),
      /**
       * Set `askedBy` to the username of the user who requested the page. Omit it for a visitor: the next login then
       * sets it.
       */
      'Set Redirect Url': props<{ redirectUrl?: string; askedBy?: string }>(),
      'Sso Open Login': props<{ loginUrl: string }>(),
      'Sso Exchange Token': props<{ authToken: string }>(),
      'Sso Has Settled': emptyProps(),
      'Mfa Dismiss Prompt': props<{ askAgain: boolean }>(),
      'Mfa Go To Setup Step': emptyProps(),
      'Mfa Go To Calibrate Step': emptyProps(),
      'Mfa Go To Email Validate Step': emptyProps(),
      'Mfa Validate': props<{ mfaCode: string; mfaTrust: boolean }>(),
      'Mfa Calibrate': props<{ mfaCode: string }>(),
      'Mfa Send Email': emptyProps(),
      'Mfa Set Otp Signature': props<{ otpSignature: string }>(),
      'Get Authenticated Person': emptyProps(),
      'Tos Completed': emptyProps(),
      Completed: emptyProps(),
    },
  }),
  // Created separately, because `createActionGroup` would name the action creator `mfaGetQR`.
  mfaGetQr: createAction('[Authentication] Mfa Get QR'),
};

export const AuthenticationApiActions = createActionGroup({
  source: 'Authentication Api',
  events: {
    'Initialise Authentication Success': props<{ authenticatedPerson?: AuthenticatedPerson }>(),
    'Initialise Authentication Failure': props<{ error: unknown }>(),
    'Login Get Token Success': props<{ appName: string; userAuthInfo: UserAuthInfo }>(),
    'Login Of Another Success': props<{ appName: string; userAuthInfo: UserAuthInfo }>(),
    'Login Success': props<{
      userAuthInfo: UserAuthInfo;
      hasDismissedMfa: boolean;
      appSettings: AppSettings;
      isPasscodeRequired: boolean;
    }>(),
    'Login Failure': props<{ error: unknown }>(),
    'Check Tos Failure': props<{ error: unknown }>(),
    'Refresh Authenticated Person Success': props<{ authenticatedPerson: AuthenticatedPerson }>(),
    'Refresh Authenticated Person Failure': props<{ error: unknown }>(),
    'Get Download Token Success': props<DownloadToken>(),
    'Get Download Token Failure': props<{ error: unknown }>(),
    'Check Email Address Success': props<{ userEmailInfo: UserEmailInfo }>(),
    'Check Email Address Failure': props<{ error: unknown }>(),
    'Submit Passcode Success': props<{ appName: string; passcode: string }>(),
    'Submit Passcode Failure': props<{ error: unknown }>(),
    'Register User Success': props<{ email: string; password: string }>(),
    'Register User Failure': props<{ error: unknown }>(),
    'Request Reset Password Success': emptyProps(),
    'Request Reset Password Failure': props<{ error: unknown }>(),
    'Request Verification Email Success': emptyProps(),
    'Request Verification Email Failure': props<{ error: unknown }>(),
    'Verify Email Address Success': props<{ isForLogin: boolean }>(),
    'Verify Email Address Failure': props<{ error: unknown }>(),
    'Update Password Success': emptyProps(),
    'Update Password Failure': props<{ error: unknown }>(),
    'Get App Identity Providers Success': props<{ providers: IdentityProvider[] }>(),
    'Get App Identity Providers Failure': props<{ error: unknown }>(),
    'Exchange Auth Token Success': props<{ appName: string; userAuthInfo: UserAuthInfo; otpSignature?: string }>(),
    'Exchange Auth Token Failure': props<{ error: unknown }>(),
    'Mfa Get Qr Success': props<{ mfaQrCode: MfaQrCode }>(),
    'Mfa Get Qr Failure': props<{ error: unknown }>(),
    'Mfa Validate Success': props<{ otpSignature?: string }>(),
    'Mfa Validate Failure': props<{ error: unknown }>(),
    'Mfa Calibrate Success': props<{ otpSignature?: string }>(),
    'Mfa Calibrate Failure': props<{ error: unknown }>(),
    'Mfa Send Email Success': emptyProps(),
    'Mfa Send Email Failure': props<{ error: unknown }>(),
    'Get Authenticated Person Success': props<{ authenticatedPerson: AuthenticatedPerson }>(),
    'Get Authenticated Person Failure': props<{ error: unknown }>(),
  },
});

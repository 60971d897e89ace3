import { AppCoreActions } from '@core/app/app-core.actions';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from './authentication.actions';
import type {
  AuthenticatedPerson,
  AuthTokens,
  IdentityProvider,
  PasscodeTokens,
  UserAuthInfo,
  UserEmailInfo,
} from './authentication.model';

export interface AuthenticationState {
  /** Increases whenever a login begins or ends, so that responses to earlier requests can be ignored. */
  loginSerial: number;
  passcodeTokens: PasscodeTokens;
  anonymousToken: string | undefined;
  userEmailInfo: UserEmailInfo | undefined;
  /** Present if the user is authenticated. */
  userAuthInfo: UserAuthInfo | undefined;
  /** The value of `userAuthInfo` before the latest login or logout in this tab. */
  endedLogin: UserAuthInfo | undefined;
  redirectUrl: string | undefined;
  /** The username of the user who requested `redirectUrl`. Other users are not redirected there. */
  askedBy: string | undefined;
  authenticatedPerson: AuthenticatedPerson | undefined;
  providers: IdentityProvider[];
  hasDismissedMfa: boolean | undefined;
  otpSignature: string | undefined;
  ssoHasSettled: boolean;
}

const emptyEventState = {
  providers: [],
  hasDismissedMfa: undefined,
  otpSignature: undefined,
  userEmailInfo: undefined,
};

const initialState: AuthenticationState = {
  ...emptyEventState,
  userAuthInfo: undefined,
  endedLogin: undefined,
  authenticatedPerson: undefined,
  loginSerial: 0,
  passcodeTokens: {},
  anonymousToken: undefined,
  redirectUrl: undefined,
  askedBy: undefined,
  ssoHasSettled: false,
};

export const authenticationFeature = createFeature({
  name: 'authentication',
  reducer: createReducer(
    initialState,
    // Removes the login when another event opens. Otherwise, that event's first request would contain this event's
    // token.
    on(AppCoreActions.initialiseApp, (state) => ({ ...withLogin(state, undefined), ...emptyEventState })),
    on(
      AuthenticationApiActions.initialiseAuthenticationFailure,
      AuthenticationActions.logout,
      AuthenticationActions.giveUpLogin,
      AuthInterceptorActions.refreshTokenFailure,
      (state) => ({ ...withLogin(state, undefined), userEmailInfo: undefined }),
    ),
    on(AuthenticationActions.initialisePersistedAuthDataSuccess, (state, stored) => ({
      ...state,
      userAuthInfo: stored.userAuthInfo,
      anonymousToken: stored.anonymousToken,
      hasDismissedMfa: stored.hasDismissedMfa,
      otpSignature: stored.otpSignature,
      ...(stored.redirectUrl ? { redirectUrl: stored.redirectUrl, askedBy: stored.askedBy } : {}),
      passcodeTokens: { ...state.passcodeTokens, ...stored.passcodeTokens },
    })),
    on(
      AuthenticationApiActions.initialiseAuthenticationSuccess,
      AuthenticationApiActions.refreshAuthenticatedPersonSuccess,
      AuthenticationApiActions.getAuthenticatedPersonSuccess,
      (state, { authenticatedPerson }) => ({ ...state, authenticatedPerson }),
    ),
    on(
      AuthenticationApiActions.loginGetTokenSuccess,
      AuthenticationApiActions.loginOfAnotherSuccess,
      (state, { userAuthInfo }) => withLogin(state, userAuthInfo),
    ),
    // Drops the login if the user's person record fails to load. Otherwise, the menu would show the user as logged in.
    on(AuthenticationApiActions.getAuthenticatedPersonFailure, (state) => withLogin(state, undefined)),
    on(AuthenticationApiActions.verifyEmailAddressSuccess, (state, { isForLogin }) =>
      state.userAuthInfo && isForLogin
        ? { ...state, userAuthInfo: { ...state.userAuthInfo, user: { ...state.userAuthInfo.user, valid_email: true } } }
        : state,
    ),
    on(AuthenticationActions.setUserAuthInfo, (state, { userAuthInfo, app }) =>
      app ? state : { ...state, userAuthInfo },
    ),
    on(AuthInterceptorActions.refreshTokenSuccess, (state, { basicAuth }) => withTokens(state, basicAuth)),
    on(AuthenticationActions.mfaDismissPrompt, (state) => ({ ...state, hasDismissedMfa: true })),
    on(
      AuthenticationApiActions.mfaCalibrateSuccess,
      AuthenticationApiActions.mfaValidateSuccess,
      (state, { otpSignature }) =>
        state.userAuthInfo
          ? {
              ...state,
              otpSignature,
              userAuthInfo: { ...state.userAuthInfo, meta: { mfa_required: false, has_mfa_device: true } },
            }
          : state,
    ),
    on(AuthenticationActions.mfaSetOtpSignature, (state, { otpSignature }) => ({ ...state, otpSignature })),
    on(AuthenticationActions.setAnonymousToken, (state, { anonymousToken }) => ({ ...state, anonymousToken })),
    on(AuthenticationApiActions.submitPasscodeSuccess, (state, { appName }) => ({
      ...state,
      passcodeTokens: { ...state.passcodeTokens, [appName]: true },
    })),
    on(AuthenticationActions.setRedirectUrl, (state, { redirectUrl, askedBy }) => ({ ...state, redirectUrl, askedBy })),
    on(AuthenticationApiActions.getDownloadTokenSuccess, (state, { token, expires }) =>
      withTokens(state, { download_token: token, download_token_expiry: expires }),
    ),
    on(AuthenticationApiActions.checkEmailAddressSuccess, (state, { userEmailInfo }) => ({ ...state, userEmailInfo })),
    on(AuthenticationApiActions.getAppIdentityProvidersSuccess, (state, { providers }) => ({ ...state, providers })),
    on(AuthenticationApiActions.exchangeAuthTokenSuccess, (state, { userAuthInfo, otpSignature }) => ({
      ...withLogin(state, userAuthInfo),
      otpSignature,
      hasDismissedMfa: true,
    })),
    on(AuthenticationActions.ssoHasSettled, (state) => ({ ...state, ssoHasSettled: true })),
  ),
});

function withLogin(state: AuthenticationState, userAuthInfo: UserAuthInfo | undefined): AuthenticationState {
  return {
    ...state,
    userAuthInfo,
    endedLogin: state.userAuthInfo,
    authenticatedPerson: undefined,
    askedBy: state.askedBy ?? userAuthInfo?.user.username,
    loginSerial: state.loginSerial + 1,
  };
}

function withTokens(state: AuthenticationState, tokens: Partial<AuthTokens>): AuthenticationState {
  const { userAuthInfo } = state;
  return userAuthInfo
    ? { ...state, userAuthInfo: { ...userAuthInfo, auth: { ...userAuthInfo.auth, ...tokens } } }
    : state;
}

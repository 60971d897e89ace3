import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from './authentication.actions';

/**
 * The actions that end a login: a logout, an incomplete login that is given up, a failed token renewal, another user's
 * login, or the opening of an event. The store then clears the user's data, and `readLatest`, `readLive` and `write`
 * stop automatically.
 */
export const LOGIN_ENDED = [
  AuthenticationActions.logout,
  AuthenticationActions.giveUpLogin,
  AuthInterceptorActions.refreshTokenFailure,
  AuthenticationApiActions.loginOfAnotherSuccess,
  AuthenticationApiActions.exchangeAuthTokenSuccess,
  AppCoreActions.initialiseApp,
] as const;

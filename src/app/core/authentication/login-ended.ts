import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from './authentication.actions';

/**
 * After any of these, whoever was logged in is gone: they logged out or gave up logging in, their token could not be
 * renewed, another login took its place, or an event is being opened afresh. The store then forgets what it held for them,
 * and `readLatest`, `readLive` and `write` stop by themselves.
 */
export const LOGIN_ENDED = [
  AuthenticationActions.logout,
  AuthenticationActions.giveUpLogin,
  AuthInterceptorActions.refreshTokenFailure,
  AuthenticationApiActions.loginOfAnotherSuccess,
  AuthenticationApiActions.exchangeAuthTokenSuccess,
  AppCoreActions.initialiseApp,
] as const;

import { AppCoreActions } from '../app-core/app-core.actions';
import { AuthInterceptorActions } from './auth-interceptor.actions';
import { AuthenticationActions } from './authentication.actions';

/**
 * After any of these, whoever was logged in is gone: they logged out, their token could not be renewed, or an
 * event is being opened afresh. Every slice with personal data resets with `on(...LOGIN_ENDED, …)`, and what
 * runs on a user's behalf stops with `ofType(...LOGIN_ENDED)`.
 */
export const LOGIN_ENDED = [
  AuthenticationActions.logout,
  AuthInterceptorActions.refreshTokenFailure,
  AppCoreActions.initialiseApp,
] as const;

import { inject } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { UserAuthInfo } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/**
 * The returned function creates the action for a new login. If a different user was logged in, this is one of the
 * `LOGIN_ENDED` actions, which clear that user's data. If a visitor logs in, their data is kept.
 */
export function injectLoginActionCreator() {
  const user = inject(Store).selectSignal(AuthenticationSelectors.selectUser);
  return (appName: string, userAuthInfo: UserAuthInfo) => {
    const isAnotherUser = (user()?.username ?? userAuthInfo.user.username) !== userAuthInfo.user.username;
    const createAction = isAnotherUser
      ? AuthenticationApiActions.loginOfAnotherSuccess
      : AuthenticationApiActions.loginGetTokenSuccess;
    return createAction({ appName, userAuthInfo });
  };
}

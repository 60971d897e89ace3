import { inject } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { UserAuthInfo } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/**
 * Returns a function that creates the action for a new login. If the login replaces another user's, that user's drafts
 * are deleted. A visitor's drafts are kept.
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

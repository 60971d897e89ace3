import { inject } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { UserAuthInfo } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/** Chooses the action for a new login. One in another person's place deletes their drafts; a visitor keeps theirs. */
export function injectLoginActionCreator() {
  const user = inject(Store).selectSignal(AuthenticationSelectors.selectUser);
  return (appName: string, userAuthInfo: UserAuthInfo) => {
    const isAnother = (user()?.username ?? userAuthInfo.user.username) !== userAuthInfo.user.username;
    const createAction = isAnother
      ? AuthenticationApiActions.loginOfAnotherSuccess
      : AuthenticationApiActions.loginGetTokenSuccess;
    return createAction({ appName, userAuthInfo });
  };
}

import { inject } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { UserAuthInfo } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/** Tells a login that takes another person's place, and so ends theirs, from one whose visitor keeps their drafts. */
export function injectLoginAnswer() {
  const user = inject(Store).selectSignal(AuthenticationSelectors.selectUser);
  return (appName: string, userAuthInfo: UserAuthInfo) => {
    const isAnother = (user()?.username ?? userAuthInfo.user.username) !== userAuthInfo.user.username;
    const answer = isAnother
      ? AuthenticationApiActions.loginOfAnotherSuccess
      : AuthenticationApiActions.loginGetTokenSuccess;
    return answer({ appName, userAuthInfo });
  };
}

import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AccountRequestsEffects } from '../authentication/account-requests.effects';
import { MfaEffects } from '../authentication/mfa.effects';
import { LoginPageEffects } from './login-page.effects';
import { loginReducer } from './login.reducer';
import { LOGIN_FEATURE_KEY } from './login.selectors';
import { PasswordResetEffects } from './password-reset.effects';
import { VerifyEmailEffects } from './verify-email.effects';

export function provideLoginStore() {
  return makeEnvironmentProviders([
    provideState(LOGIN_FEATURE_KEY, loginReducer),
    provideEffects(AccountRequestsEffects, MfaEffects, LoginPageEffects, VerifyEmailEffects, PasswordResetEffects),
  ]);
}

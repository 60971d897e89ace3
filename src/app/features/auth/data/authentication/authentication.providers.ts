import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AuthStorageEffects } from './auth-storage.effects';
import { AuthenticationEffects } from './authentication.effects';
import { SsoEffects } from './sso.effects';

export function provideAuthentication() {
  return [
    provideState(authenticationFeature),
    // `AuthStorageEffects` comes first, so that the stored records are up to date when other effects handle an action.
    provideEffects(AuthStorageEffects, AuthenticationEffects, SsoEffects),
  ];
}

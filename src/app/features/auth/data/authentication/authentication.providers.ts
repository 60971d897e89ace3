import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AuthStorageEffects } from './auth-storage.effects';
import { AuthenticationEffects } from './authentication.effects';
import { SsoEffects } from './sso.effects';

export function provideAuthentication() {
  return [
    provideState(authenticationFeature),
    // Storage comes first, so that the device's records are right before anything else follows from an action.
    provideEffects(AuthStorageEffects, AuthenticationEffects, SsoEffects),
  ];
}

import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { GlobalSettingsEffects } from './global-settings.effects';
import { globalSettingsFeature } from './global-settings.reducer';

export function provideGlobalSettings(): EnvironmentProviders {
  return makeEnvironmentProviders([provideState(globalSettingsFeature), provideEffects(GlobalSettingsEffects)]);
}

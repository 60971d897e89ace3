import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { GlobalSettingsEffects } from './global-settings.effects';

export function provideGlobalSettings(): EnvironmentProviders {
  return makeEnvironmentProviders([provideState(globalSettingsFeature), provideEffects(GlobalSettingsEffects)]);
}

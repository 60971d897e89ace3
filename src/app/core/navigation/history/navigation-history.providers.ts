import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NavigationHistoryEffects } from './navigation-history.effects';
import { navigationHistoryFeature } from './navigation-history.reducer';

export function provideNavigationHistory(): EnvironmentProviders {
  return makeEnvironmentProviders([provideState(navigationHistoryFeature), provideEffects(NavigationHistoryEffects)]);
}

import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AgendaSessionNotesTabEffects } from './data/notes-tab.effects';
import { sessionNotesTabFeature } from './data/notes-tab.reducer';

export function provideSessionNotesTab(): EnvironmentProviders {
  return makeEnvironmentProviders([provideState(sessionNotesTabFeature), provideEffects(AgendaSessionNotesTabEffects)]);
}

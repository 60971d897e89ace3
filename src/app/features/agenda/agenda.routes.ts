import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AgendaFilterEffects } from './data/agenda-filter.effects';
import { AgendaModuleEffects } from './data/agenda-module.effects';
import { AgendaSharedEffects } from './data/agenda-shared.effects';
import { AgendaUrlEffects } from './data/agenda-url.effects';
import { agendaFeature } from './data/agenda.reducer';
import { AgendaModuleComponent } from './pages/agenda-module/agenda-module.component';

export const AGENDA_ROUTES: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  {
    path: 'list',
    component: AgendaModuleComponent,
    providers: [
      provideState(agendaFeature),
      provideEffects(AgendaSharedEffects, AgendaModuleEffects, AgendaFilterEffects, AgendaUrlEffects),
    ],
  },
];

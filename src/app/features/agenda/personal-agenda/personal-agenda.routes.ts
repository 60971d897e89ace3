import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { PersonalAgendaEffects } from './data/personal-agenda.effects';
import { personalAgendaFeature } from './data/personal-agenda.reducer';
import { PersonalAgendaPageComponent } from './pages/personal-agenda-page/personal-agenda-page.component';

export const PERSONAL_AGENDA_ROUTES: Routes = [
  {
    path: '',
    component: PersonalAgendaPageComponent,
    providers: [provideState(personalAgendaFeature), provideEffects(PersonalAgendaEffects)],
  },
];

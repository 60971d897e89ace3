import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { PeopleListEffects } from './data/people-list.effects';
import { PeopleComponent } from './pages/people/people.component';

export const PEOPLE_LIST_ROUTES: Routes = [
  { path: '', component: PeopleComponent, providers: [provideEffects(PeopleListEffects)] },
];

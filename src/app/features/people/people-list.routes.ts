import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { PeopleListEffects } from './data/people-list.effects';
import { PeopleListPageComponent } from './pages/people-list-page/people-list-page.component';

export const PEOPLE_LIST_ROUTES: Routes = [
  { path: '', component: PeopleListPageComponent, providers: [provideEffects(PeopleListEffects)] },
];

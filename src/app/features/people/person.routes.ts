import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { PeopleDetailEffects } from './data/people-detail.effects';
import { PeopleApiActions } from './data/people.actions';
import { PeopleSelectors } from './data/people.selectors';
import { PersonComponent } from './pages/person/person.component';

export const PERSON_ROUTES: Routes = [
  {
    path: ':personId',
    component: PersonComponent,
    providers: [
      provideEffects(PeopleDetailEffects),
      provideNotFoundOn(PeopleApiActions.fetchDetailFailure),
      provideTitleSelector('peopleDetail', PeopleSelectors.selectPersonPageTitle),
    ],
  },
];

import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { PeopleDetailEffects } from './data/people-detail.effects';
import { PeopleApiActions } from './data/people.actions';
import { PeopleSelectors } from './data/people.selectors';
import { PersonPageComponent } from './pages/person-page/person-page.component';

export const PERSON_ROUTES: Routes = [
  {
    path: ':personId',
    component: PersonPageComponent,
    providers: [
      provideEffects(PeopleDetailEffects),
      provideNotFoundOn(PeopleApiActions.fetchDetailFailure),
      provideTitleSelector('peopleDetail', PeopleSelectors.selectPersonPageTitle),
    ],
  },
];

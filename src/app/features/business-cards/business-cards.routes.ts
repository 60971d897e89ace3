import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { canDeactivateGuard } from '@shared/page-hooks/can-deactivate.guard';
import { UserBusinessCardsPageEffects } from './my-cards/data/cards-page.effects';
import { UserBusinessCardsContactEffects } from './my-cards/data/contact.effects';
import { UserBusinessCardsEditEffects } from './my-cards/data/edit.effects';
import { userBusinessCardsFeature } from './my-cards/data/user-business-cards.reducer';
import { UserBusinessCardsPageComponent } from './my-cards/pages/cards-page/cards-page.component';

export const USER_BUSINESS_CARDS_ROUTES: Routes = [
  {
    path: '',
    providers: [
      provideState(userBusinessCardsFeature),
      provideEffects(UserBusinessCardsPageEffects, UserBusinessCardsContactEffects, UserBusinessCardsEditEffects),
    ],
    children: [
      { path: '', component: UserBusinessCardsPageComponent },
      {
        path: 'edit',
        canDeactivate: [canDeactivateGuard],
        loadComponent: () =>
          import('./my-cards/pages/edit-page/edit-page.component').then((m) => m.UserBusinessCardsEditPageComponent),
      },
    ],
  },
];

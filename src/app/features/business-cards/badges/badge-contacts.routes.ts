import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { UserBadgeContactsEffects } from './data/badge-contacts.effects';
import { userBadgeContactsFeature } from './data/badge-contacts.reducer';
import { UserBadgeContactsPageComponent } from './pages/badge-contacts-page/badge-contacts-page.component';

export const USER_BADGE_CONTACTS_ROUTES: Routes = [
  {
    path: '',
    component: UserBadgeContactsPageComponent,
    providers: [provideState(userBadgeContactsFeature), provideEffects(UserBadgeContactsEffects)],
  },
];

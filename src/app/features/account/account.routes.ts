import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { canDeactivateGuard } from '@shared/page-hooks/can-deactivate.guard';
import { UserAccountEffects } from './data/account/user-account.effects';
import { userAccountFeature } from './data/account/user-account.reducer';
import { UserMfaEffects } from './data/account/user-mfa.effects';
import { UserProfileEffects } from './data/profile/user-profile.effects';
import { userProfileFeature } from './data/profile/user-profile.reducer';

export const USER_ACCOUNT_ROUTES: Routes = [
  {
    path: '',
    loadComponent: () =>
      import('./pages/user-account-page/user-account-page.component').then((file) => file.UserAccountPageComponent),
    providers: [provideState(userAccountFeature), provideEffects(UserMfaEffects, UserAccountEffects)],
  },
];

export const USER_PROFILE_ROUTES: Routes = [
  {
    path: '',
    loadComponent: () => import('./pages/user-profile-page.component').then((file) => file.UserProfilePageComponent),
    canDeactivate: [canDeactivateGuard],
    providers: [provideState(userProfileFeature), provideEffects(UserProfileEffects)],
  },
];

import type { CanActivateFn, Routes } from '@angular/router';
import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { cancelOrRedirectToApp } from '@core/authentication/cancel-or-redirect-to-app';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AbstractsEffects } from './data/abstracts.effects';
import { abstractsFeature } from './data/abstracts.reducer';
import { AbstractsListPageComponent } from './pages/abstracts-list-page/abstracts-list-page.component';

const experimentalModeGuard: CanActivateFn = (route) =>
  ExperimentalModeService.isExperimentalModeOn() || cancelOrRedirectToApp(route);

export const ABSTRACTS_ROUTES: Routes = [
  {
    path: '',
    providers: [provideState(abstractsFeature), provideEffects(AbstractsEffects)],
    canActivateChild: [experimentalModeGuard],
    children: [
      { path: '', pathMatch: 'full', component: AbstractsListPageComponent },
      {
        path: ':posterId',
        loadComponent: () =>
          import('./pages/abstracts-detail-page/abstracts-detail-page.component').then(
            (m) => m.AbstractsDetailPageComponent,
          ),
      },
    ],
  },
];

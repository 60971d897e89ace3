import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { RondeloEffects } from './data/rondelo.effects';
import { rondeloFeature } from './data/rondelo.reducer';
import { RondeloListPageComponent } from './pages/rondelo-list-page.component';

export const ROOMS_ROUTES: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  {
    path: 'list',
    component: RondeloListPageComponent,
    providers: [provideState(rondeloFeature), provideEffects(RondeloEffects)],
  },
];

import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { LiveStreamPageEffects } from './data/live-stream-page.effects';
import { liveStreamPageFeature } from './data/live-stream-page.reducer';
import { LiveStreamApiActions } from './data/live-stream.actions';
import { LiveStreamEffects } from './data/live-stream.effects';
import { liveStreamFeature } from './data/live-stream.reducer';
import { LiveStreamListPageComponent } from './pages/live-stream-list-page.component';
import { LiveStreamPageComponent } from './pages/live-stream-page/live-stream-page.component';

export const LIVE_STREAM_MODULE_ROUTES: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  {
    path: 'list',
    component: LiveStreamListPageComponent,
    providers: [provideState(liveStreamFeature), provideEffects(LiveStreamEffects)],
  },
];

export const LIVE_STREAM_ROUTES: Routes = [
  {
    path: ':streamId',
    component: LiveStreamPageComponent,
    canActivate: [authenticatedGuard],
    providers: [
      provideState(liveStreamPageFeature),
      provideEffects(LiveStreamPageEffects),
      provideNotFoundOn(LiveStreamApiActions.getLiveStreamFailure),
    ],
  },
];

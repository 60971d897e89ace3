import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { vodVideoResolver } from './data/vod-video.resolver';
import { VodEffects } from './data/vod.effects';
import { vodFeature } from './data/vod.reducer';
import { VodLandingPageComponent } from './pages/vod-landing-page.component';
import { VodVideoPageComponent } from './pages/vod-video-page/vod-video-page.component';

export const VIDEO_LIBRARY_ROUTES: Routes = [
  {
    path: '',
    providers: [provideState(vodFeature), provideEffects(VodEffects)],
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'display' },
      { path: 'display', component: VodLandingPageComponent },
      {
        path: 'video/:videoId',
        component: VodVideoPageComponent,
        canActivate: [authenticatedGuard],
        resolve: { found: vodVideoResolver },
      },
    ],
  },
];

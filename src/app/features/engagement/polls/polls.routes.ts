import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { LivePollPageEffects } from './data/live-poll-page.effects';
import { LivePollingLandingPageEffects } from './data/live-polling-landing-page.effects';
import { LivepollingApiActions } from './data/live-polling.actions';
import { livePollingFeature } from './data/live-polling.reducer';
import { LivePollPageComponent } from './pages/live-poll-page.component';
import { LivePollingLandingPageComponent } from './pages/live-polling-landing-page.component';

export const LIVE_POLL_ROUTES: Routes = [
  {
    path: ':livePollingGroupId',
    component: LivePollPageComponent,
    providers: [
      provideState(livePollingFeature),
      provideEffects(LivePollPageEffects),
      provideTitleSelector('livePollDetail', livePollingFeature.selectTitle),
      provideNotFoundOn(LivepollingApiActions.getLivepollPageDataFailure),
    ],
  },
];

export const LIVE_POLLING_MODULE_ROUTES: Routes = [
  {
    path: '',
    component: LivePollingLandingPageComponent,
    providers: [provideState(livePollingFeature), provideEffects(LivePollingLandingPageEffects)],
  },
];

import type { EnvironmentProviders } from '@angular/core';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { ChallengePageEffects } from './challenge-page.effects';
import { ChallengeResponsePageEffects } from './challenge-response-page.effects';
import { GamificationLeaderboardPageEffects } from './gamification-leaderboard-page.effects';
import { GamificationLoginEffects } from './gamification-login.effects';
import { GamificationPageEffects } from './gamification-page.effects';
import { gamificationFeature } from './gamification.reducer';
import { gamificationSelectors } from './gamification.selectors';

/** Any of the feature's pages may be the first to open; the store registers the slice and each effect once. */
export function provideGamificationStore(): EnvironmentProviders[] {
  return [
    provideState(gamificationFeature),
    provideEffects(
      GamificationPageEffects,
      GamificationLeaderboardPageEffects,
      ChallengePageEffects,
      ChallengeResponsePageEffects,
      GamificationLoginEffects,
    ),
    provideTitleSelector('challengeDetail', gamificationSelectors.selectChallengeTitle),
  ];
}

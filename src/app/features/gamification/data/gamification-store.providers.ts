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

/**
 * Use this in the routes of all pages of the feature, because any of these pages may open first. The store registers
 * the slice and each effect only once.
 */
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

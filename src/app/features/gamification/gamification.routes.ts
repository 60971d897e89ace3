import type { Routes } from '@angular/router';
import { GAMIFICATION_ROUTE_PARAMS, GamificationPageRoutes } from './data/gamification-paths';
import { provideGamificationStore } from './data/gamification-store.providers';
import { ChallengePageComponent } from './pages/challenge-page.component';
import { ChallengeResponsePageComponent } from './pages/challenge-response-page/challenge-response-page.component';
import { GamificationCompletePageComponent } from './pages/gamification-complete-page.component';
import { GamificationIncompletePageComponent } from './pages/gamification-incomplete-page.component';
import { GamificationInfoPageComponent } from './pages/gamification-info-page.component';
import { GamificationLeaderboardPageComponent } from './pages/gamification-leaderboard-page.component';
import { GamificationModuleComponent } from './pages/gamification-module.component';

export const GAMIFICATION_ROUTES: Routes = [
  {
    path: '',
    component: GamificationModuleComponent,
    providers: provideGamificationStore(),
    children: [
      { path: '', pathMatch: 'full', redirectTo: GamificationPageRoutes.incomplete },
      { path: GamificationPageRoutes.complete, component: GamificationCompletePageComponent },
      { path: GamificationPageRoutes.incomplete, component: GamificationIncompletePageComponent },
      { path: GamificationPageRoutes.leaderboard, component: GamificationLeaderboardPageComponent },
      { path: GamificationPageRoutes.info, component: GamificationInfoPageComponent },
    ],
  },
];

export const CHALLENGE_ROUTES: Routes = [
  {
    path: `:${GAMIFICATION_ROUTE_PARAMS.challengeId}`,
    component: ChallengePageComponent,
    providers: provideGamificationStore(),
  },
];

// The response page is loaded together with the pages on which users enter codes, so that a code's result appears
// immediately. During a delay, the user might submit the code again, and lose an attempt.
export const CHALLENGE_RESPONSE_ROUTES: Routes = [
  { path: '', component: ChallengeResponsePageComponent, providers: provideGamificationStore() },
];

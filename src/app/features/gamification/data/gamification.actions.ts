import type { CursorPage } from '@core/api/http/api.model';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { GamificationTab } from './gamification-paths';
import type {
  Challenge,
  ChallengeAttempt,
  ChallengeCompletion,
  ChallengeModuleSettings,
  CodeSubmissionResult,
  GamificationProgress,
  LeaderboardEntry,
} from './gamification.model';

export const GamificationPageActions = createActionGroup({
  source: 'Gamification Page',
  events: {
    'Enter Page': props<{ challengeModuleId: number }>(),
    'Leave Page': emptyProps(),
    'Submit All Challenges': props<{ challengeModuleId: number; answer: string }>(),
    'Go To Login': emptyProps(),
    'Go To Tab': props<{ tabRoute: GamificationTab; moduleId: number }>(),
    'Select Enter Code': props<{ challengeModuleId: number }>(),
  },
});

export const GamificationIncompletePageActions = createActionGroup({
  source: 'Gamification Incomplete Page',
  events: { 'Select Challenge': props<{ challengeId: number; moduleId: number }>() },
});

export const GamificationCompletePageActions = createActionGroup({
  source: 'Gamification Complete Page',
  events: { 'Select Challenge': props<{ challengeId: number; moduleId: number }>() },
});

export const GamificationLeaderboardPageActions = createActionGroup({
  source: 'Gamification Leaderboard Page',
  events: {
    'Enter Page': props<{ challengeModuleId: number }>(),
    'Leave Page': emptyProps(),
    'Scroll To': props<{ position: ScrollPosition }>(),
    'Go To Profile': props<{ personId: number }>(),
  },
});

export const ChallengePageActions = createActionGroup({
  source: 'Challenge Page',
  events: {
    'Enter Page': props<{ challengeId: number }>(),
    'Leave Page': emptyProps(),
    'Submit Challenge': props<{ challengeId: number; answer: string }>(),
    'Go To Login': emptyProps(),
  },
});

export const ChallengeResponsePageActions = createActionGroup({
  source: 'Challenge Response Page',
  events: {
    'Go To Challenge': props<{ challengeId: number }>(),
    'Go To Challenge List': props<{ moduleId: number }>(),
    'Go To Home': emptyProps(),
    'Go To Login': emptyProps(),
  },
});

export const GamificationApiActions = createActionGroup({
  source: 'Gamification Api',
  events: {
    'Get Gamification Page Data Success': props<{
      challengeModule: ChallengeModuleSettings;
      challenges: Challenge[];
      progress?: GamificationProgress;
      challengeCompletions?: ChallengeCompletion[];
    }>(),
    'Get Gamification Page Data Failure': props<{ error: unknown }>(),
    'Get Leaderboard Page Data Success': props<{
      paginatedResponse: CursorPage<LeaderboardEntry>;
      moduleId: number;
      /** The user's person id, to find their own row. */
      playerId?: number;
    }>(),
    'Get Leaderboard Page Data Failure': props<{ error: unknown }>(),
    'Get Leaderboard Page From Cursor Success': props<{ paginatedResponse: CursorPage<LeaderboardEntry> }>(),
    'Get Leaderboard Page From Cursor Failure': props<{ error: unknown }>(),
    'Get Challenge Page Data Success': props<{
      challenge: Challenge;
      challengeAttempts: ChallengeAttempt[];
      challengeCompletions?: ChallengeCompletion[];
    }>(),
    'Get Challenge Page Data Failure': props<{ error: unknown }>(),
    // The next two actions are also dispatched for rejected codes. `response` says whether the code was right.
    'Submit Code Success': props<{ response: CodeSubmissionResult; gamificationModuleId: number }>(),
    'Submit Challenge Answer Success': props<{ response: CodeSubmissionResult; challengeId: number }>(),
  },
});

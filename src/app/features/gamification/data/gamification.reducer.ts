import type { LoadStatus } from '@core/data/loading/load-status';
import {
  createPageWindow,
  withLoadedPage,
  withFailedPage,
  withRequestedPage,
  type PageWindow,
} from '@core/data/paging/page-window';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { CodeTarget } from './code-drafts';
import { outcomeOf } from './code-submission';
import {
  ChallengePageActions,
  GamificationApiActions,
  GamificationLeaderboardPageActions,
  GamificationPageActions,
} from './gamification.actions';
import type {
  Challenge,
  ChallengeAttempt,
  ChallengeCompletion,
  ChallengeModuleSettings,
  CodeSubmissionResult,
  GamificationProgress,
  LeaderboardEntry,
} from './gamification.model';

const GAMIFICATION_FEATURE_KEY = 'gamification';
const LEADERBOARD_PAGES_HELD = 2;

interface UnresolvedCode {
  code: string;
  /** Whether the same code was sent before, but got no response. */
  isRepeated: boolean;
  /** The challenges that the player had completed before this code was first sent. */
  completedBefore: readonly ChallengeCompletion[];
}

interface GamificationState {
  challengeModules: Partial<Record<number, ChallengeModuleSettings>>;
  /** The user's progress in each module. The key is the module's id. */
  progress: Partial<Record<number, GamificationProgress>>;
  challengeDetail: Partial<Record<number, Challenge>>;
  challenges: Challenge[];
  challengeAttempts: ChallengeAttempt[];
  challengeCompletions: ChallengeCompletion[];
  leaderboard: PageWindow<LeaderboardEntry>;
  /** The status of the data that the module page loads for all of its tabs. */
  gamificationPageStatus: LoadStatus;
  leaderboardPageStatus: LoadStatus;
  challengePageStatus: LoadStatus;
  /** The last code that was sent for each target. Removed when its outcome is known. */
  unresolvedCodes: Partial<Record<CodeTarget, UnresolvedCode>>;
}

const initialState: GamificationState = {
  challengeModules: {},
  progress: {},
  challengeDetail: {},
  challenges: [],
  challengeAttempts: [],
  challengeCompletions: [],
  leaderboard: createPageWindow(),
  gamificationPageStatus: 'loading',
  leaderboardPageStatus: 'loading',
  challengePageStatus: 'loading',
  unresolvedCodes: {},
};

function withSentCode(state: GamificationState, target: CodeTarget, code: string): GamificationState {
  const previous = state.unresolvedCodes[target];
  const isRepeated = previous?.code === code;
  const completedBefore = isRepeated ? previous.completedBefore : state.challengeCompletions;
  return { ...state, unresolvedCodes: { ...state.unresolvedCodes, [target]: { code, isRepeated, completedBefore } } };
}

function withOutcome(state: GamificationState, target: CodeTarget, result: CodeSubmissionResult): GamificationState {
  return outcomeOf(result) === 'error'
    ? state
    : { ...state, unresolvedCodes: { ...state.unresolvedCodes, [target]: undefined } };
}

const gamificationReducer = createReducer(
  initialState,
  on(GamificationPageActions.enterPage, GamificationPageActions.leavePage, (state) => ({
    ...state,
    gamificationPageStatus: 'loading',
  })),
  on(
    GamificationApiActions.getGamificationPageDataSuccess,
    (state, { challengeModule, challenges, progress, challengeCompletions = [] }) => ({
      ...state,
      challengeModules: { ...state.challengeModules, [challengeModule.id]: challengeModule },
      progress: { ...state.progress, [challengeModule.id]: progress },
      challenges,
      challengeCompletions,
      gamificationPageStatus: 'loaded',
    }),
  ),
  on(GamificationApiActions.getGamificationPageDataFailure, (state) => ({
    ...state,
    gamificationPageStatus: 'failed',
  })),

  on(GamificationLeaderboardPageActions.enterPage, GamificationLeaderboardPageActions.leavePage, (state) => ({
    ...state,
    leaderboard: createPageWindow(),
    leaderboardPageStatus: 'loading',
  })),
  on(GamificationApiActions.getLeaderboardPageDataSuccess, (state, { paginatedResponse, moduleId, playerId }) => {
    const ownEntry = paginatedResponse.results.find(({ person }) => person === playerId);
    return {
      ...state,
      leaderboard: createPageWindow(paginatedResponse),
      leaderboardPageStatus: 'loaded',
      // Updates the header from the user's own row, so that the header and the row show the same score.
      progress: ownEntry
        ? { ...state.progress, [moduleId]: { rank: ownEntry.position, score: ownEntry.score } }
        : state.progress,
    };
  }),
  on(GamificationApiActions.getLeaderboardPageDataFailure, (state) => ({
    ...state,
    leaderboardPageStatus: 'failed',
  })),
  on(GamificationLeaderboardPageActions.scrollTo, (state, { position }) => ({
    ...state,
    leaderboard: withRequestedPage(state.leaderboard, position),
  })),
  on(GamificationApiActions.getLeaderboardPageFromCursorSuccess, (state, { paginatedResponse }) => ({
    ...state,
    // `first` stays 0, because pages have no fixed numbers: players overtake each other. Only the pages' cursors tell
    // whether there are more pages.
    leaderboard: { ...withLoadedPage(state.leaderboard, paginatedResponse, LEADERBOARD_PAGES_HELD), first: 0 },
  })),
  on(GamificationApiActions.getLeaderboardPageFromCursorFailure, (state) => ({
    ...state,
    leaderboard: withFailedPage(state.leaderboard),
  })),

  on(ChallengePageActions.enterPage, ChallengePageActions.leavePage, (state) => ({
    ...state,
    challengePageStatus: 'loading',
  })),
  on(
    GamificationApiActions.getChallengePageDataSuccess,
    (state, { challenge, challengeAttempts, challengeCompletions = [] }) => ({
      ...state,
      challengeDetail: { ...state.challengeDetail, [challenge.id]: challenge },
      challengeAttempts,
      challengeCompletions,
      challengePageStatus: 'loaded',
    }),
  ),
  on(GamificationApiActions.getChallengePageDataFailure, (state) => ({ ...state, challengePageStatus: 'failed' })),

  on(GamificationPageActions.submitAllChallenges, (state, { answer }) => withSentCode(state, 'found', answer)),
  on(ChallengePageActions.submitChallenge, (state, { challengeId, answer }) =>
    withSentCode(state, challengeId, answer),
  ),
  on(GamificationApiActions.submitCodeSuccess, (state, { response }) => withOutcome(state, 'found', response)),
  on(GamificationApiActions.submitChallengeAnswerSuccess, (state, { challengeId, response }) =>
    withOutcome(state, challengeId, response),
  ),
);

export const gamificationFeature = createFeature({ name: GAMIFICATION_FEATURE_KEY, reducer: gamificationReducer });

import { parseId } from '@core/api/http/api-path';
import { orderItems } from '@core/api/models/order-items';
import type { LoadStatus } from '@core/data/loading/load-status';
import { RouterSelectors } from '@core/routing/router.selectors';
import { createSelector } from '@ngrx/store';
import { GAMIFICATION_ROUTE_PARAMS } from './gamification-paths';
import { gamificationFeature as feature } from './gamification.reducer';

const selectCompletedIds = createSelector(
  feature.selectChallengeCompletions,
  (completions) => new Set(completions.map(({ challenge }) => challenge)),
);

/** One module's data, for the header and the tabs. */
const selectModuleView = (moduleId: number) =>
  createSelector(
    feature.selectGamificationPageStatus,
    feature.selectChallengeModules,
    feature.selectProgress,
    feature.selectChallenges,
    selectCompletedIds,
    (status, modules, progress, challenges, completedIds) => {
      const challengeModule = modules[moduleId];
      const moduleChallenges = challenges.filter(({ module }) => module === moduleId);
      const counted = challengeModule?.share_stats_for_all ? challenges : moduleChallenges;
      const listed = orderItems(
        moduleChallenges.filter(({ hidden }) => !hidden),
        challengeModule?.challenge_ordering,
        challengeModule?.challenges,
      );
      return {
        status,
        challengeModule,
        progress: progress[moduleId],
        count: challengeModule && {
          completed: counted.filter(({ id }) => completedIds.has(id)).length,
          total: counted.length,
        },
        completed: listed.filter(({ id }) => completedIds.has(id)),
        incomplete: listed.filter(({ id }) => !completedIds.has(id)),
      };
    },
  );

/** The status is "loaded" when both the module page's data and the first leaderboard page are loaded. */
const selectLeaderboardView = createSelector(
  feature.selectGamificationPageStatus,
  feature.selectLeaderboardPageStatus,
  feature.selectLeaderboard,
  (moduleStatus, leaderboardStatus, window) => {
    const status: LoadStatus = moduleStatus === 'loaded' ? leaderboardStatus : moduleStatus;
    return { status, window };
  },
);

const selectChallengeView = (challengeId: number) =>
  createSelector(
    feature.selectChallengePageStatus,
    feature.selectChallengeDetail,
    feature.selectChallengeCompletions,
    feature.selectChallengeAttempts,
    (status, details, completions, attempts) => ({
      status,
      challenge: details[challengeId],
      completion: completions.find(({ challenge }) => challenge === challengeId),
      attempts: attempts.filter(({ challenge }) => challenge === challengeId),
    }),
  );

const selectChallengeTitle = createSelector(
  feature.selectChallengeDetail,
  RouterSelectors.selectRouteParam(GAMIFICATION_ROUTE_PARAMS.challengeId),
  (details, challengeId) => details[parseId(challengeId) ?? NaN]?.title,
);

export const gamificationSelectors = {
  selectModuleView,
  selectLeaderboardView,
  selectChallengeView,
  selectChallengeTitle,
};

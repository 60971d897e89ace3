export const GAMIFICATION_ROUTE_PARAMS = { challengeId: 'challengeId' } as const;

/** The URL segments of the module page's tabs. */
export const GamificationPageRoutes = {
  complete: 'complete',
  incomplete: 'incomplete',
  leaderboard: 'leaderboard',
  info: 'info',
} as const;

export type GamificationTab = keyof typeof GamificationPageRoutes;

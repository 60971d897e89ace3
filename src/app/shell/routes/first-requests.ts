import { modulePath, PREFETCHED_MODULE_TYPES } from '@core/api/http/module-path';
import type { FirstRequests } from '@core/api/prefetch/first-requests';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS } from '@core/routing/route-paths';
import { prefetchAgenda } from '@features/agenda/data/agenda-requests';

const PREFETCHERS: Partial<Record<string, FirstRequests>> = {
  [MODULE_ROUTE_PATHS.agenda]: prefetchAgenda,
};
for (const type of PREFETCHED_MODULE_TYPES) {
  PREFETCHERS[MODULE_ROUTE_PATHS[type]] = async (prefetch, moduleId) => {
    await prefetch(modulePath(type, moduleId));
  };
}

const SUBPAGES: string[] = Object.values(MODULE_SUBPAGE_PATHS);

/** Returns the function with which `src/early.ts` prefetches the first responses for a module's page. */
export function prefetcherFor(segment: string, page: string): FirstRequests | undefined {
  return SUBPAGES.includes(`${segment}/${page}`) ? undefined : PREFETCHERS[segment];
}

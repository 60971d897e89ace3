import { modulePath, PREFETCHED_MODULE_TYPES } from '@core/api/http/module-path';
import type { FirstRequests } from '@core/api/prefetch/first-requests';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS } from '@core/routing/route-paths';
import { prefetchAgenda } from '@features/agenda/data/agenda-requests';

const FIRST_REQUESTS: Partial<Record<string, FirstRequests>> = {
  [MODULE_ROUTE_PATHS.agenda]: prefetchAgenda,
};
for (const type of PREFETCHED_MODULE_TYPES) {
  FIRST_REQUESTS[MODULE_ROUTE_PATHS[type]] = async (ask, moduleId) => {
    await ask(modulePath(type, moduleId));
  };
}

const SUBPAGES: string[] = Object.values(MODULE_SUBPAGE_PATHS);

/** What a module's page asks first, so that the host page can ask it while the app is still on its way. */
export function firstRequestsOf(segment: string, page: string): FirstRequests | undefined {
  return SUBPAGES.includes(`${segment}/${page}`) ? undefined : FIRST_REQUESTS[segment];
}

import { apiPath } from '@core/api/api-path';
import type { FirstRequests } from '@core/early/first-requests';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { askForAgenda } from '@features/agenda/data/agenda-requests';

/** What a module's page asks first, so that the host page can ask it while the app is still on its way. */
export const FIRST_REQUESTS: Partial<Record<string, FirstRequests>> = {
  [MODULE_ROUTE_PATHS.agenda]: askForAgenda,
  [MODULE_ROUTE_PATHS.html]: (ask, moduleId) => ask(apiPath`/modules/${moduleId}/html/`),
};

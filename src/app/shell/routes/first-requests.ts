import { apiPath } from '@core/api/api-path';
import type { FirstRequests } from '@core/early/first-requests';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS } from '@core/routing/route-paths';
import { askForAgenda } from '@features/agenda/data/agenda-requests';

/** The types of module whose page first asks for the module. */
const ASK_FOR_MODULE = [
  'challenge',
  'companies',
  'document',
  'feed',
  'html',
  'livestream',
  'people',
  'qanda',
  'socialmedia',
  'survey',
  'videolibrary',
] as const;

const FIRST_REQUESTS: Partial<Record<string, FirstRequests>> = {
  [MODULE_ROUTE_PATHS.agenda]: askForAgenda,
};
for (const type of ASK_FOR_MODULE) {
  FIRST_REQUESTS[MODULE_ROUTE_PATHS[type]] = async (ask, moduleId) => {
    await ask(apiPath`/modules/${moduleId}/${type}/`);
  };
}

const SUBPAGES: string[] = Object.values(MODULE_SUBPAGE_PATHS);

/** What a module's page asks first, so that the host page can ask it while the app is still on its way. */
export function firstRequestsOf(segment: string, page: string): FirstRequests | undefined {
  return SUBPAGES.includes(`${segment}/${page}`) ? undefined : FIRST_REQUESTS[segment];
}

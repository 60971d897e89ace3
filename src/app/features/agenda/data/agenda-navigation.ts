import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';

/** Returns the URL segments of a session's page, which is nested below its agenda module's page. */
export function sessionSegments(moduleId: number, sessionId: number) {
  return [moduleId, MODULE_ROUTE_PATHS.agenda, ROUTE_PATHS.session, sessionId];
}

export function goToSession(moduleId: number, sessionId: number) {
  return NavigationActions.goToAppModule({ urlSegments: sessionSegments(moduleId, sessionId) });
}

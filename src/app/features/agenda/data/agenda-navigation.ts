import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';

/** A session's page lives under the agenda module that holds it. */
export function sessionSegments(moduleId: number, sessionId: number) {
  return [moduleId, MODULE_ROUTE_PATHS.agenda, ROUTE_PATHS.session, sessionId];
}

export function goToSession(moduleId: number, sessionId: number) {
  return NavigationActions.goToAppModule({ urlSegments: sessionSegments(moduleId, sessionId) });
}

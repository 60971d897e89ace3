import { inject } from '@angular/core';
import { Router, type CanActivateFn, type Routes } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { isTransientError } from '@core/api/http/http-status';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { injectAppName } from '@core/app/current-app-name';
import { navigationHistoryFeature } from '@core/navigation/history/navigation-history.reducer';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { firstValueFrom } from 'rxjs';
import { AgendaApiService } from './data/agenda-api.service';
import { sessionSegments } from './data/agenda-navigation';

/** Redirects a link with only a session's id to the session's page, whose URL also contains the agenda module's id. */
const sessionRedirectGuard: CanActivateFn = async ({ paramMap }) => {
  const api = inject(AgendaApiService);
  const appCore = inject(AppCoreFacadeService);
  const newestEntry = inject(Store).selectSignal(navigationHistoryFeature.selectCurrentState);
  const router = inject(Router);
  const toast = inject(ToastService);
  const appName = injectAppName()();
  const sessionId = parseId(paramMap.get('sessionId')) ?? NaN;

  try {
    const { agenda } = await firstValueFrom(api.getSession(appName, sessionId));
    return router.createUrlTree(['/', appName, ROUTE_PATHS.module, ...sessionSegments(agenda, sessionId)]);
  } catch (error) {
    const hasPageToStayOn = !!newestEntry();
    if (hasPageToStayOn) toast.errorUnlessShown(error);
    // Shows `AppFailedComponent` instead of a page. That component opens the link when the server responds again.
    else if (isTransientError(error)) appCore.dispatch(AppCoreActions.initialiseAppFailure({ error }));
    else return router.createUrlTree(['/', appName, ROUTE_PATHS.error404]);
    return false;
  }
};

export const SESSION_LINK_ROUTES: Routes = [{ path: ':sessionId', canActivate: [sessionRedirectGuard], children: [] }];

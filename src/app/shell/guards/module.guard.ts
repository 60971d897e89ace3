import { inject } from '@angular/core';
import { RedirectCommand, Router, type CanActivateFn } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { cancelOrRedirectToApp } from '@core/authentication/cancel-or-redirect-to-app';
import { ReloadRequiredError } from '@core/device/scripts/import-script';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { ModuleService } from '@core/navigation/modules/module.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { appNameOf } from '@core/routing/app-name-of';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Store } from '@ngrx/store';
import { catchError, filter, map, of, switchMap, take } from 'rxjs';

/**
 * Allows the pages of a module. `/modules/{id}` itself has no page, so the guard fetches the module's record and opens
 * the module.
 */
export const moduleGuard: CanActivateFn = (route) => {
  const router = inject(Router);
  const moduleId = parseId(route.paramMap.get(ROUTE_PARAMS.moduleId));
  if (moduleId === undefined) return router.createUrlTree(['/', appNameOf(route), ROUTE_PATHS.error404]);

  if (route.firstChild) {
    inject(AnalyticsService).viewPage('module', moduleId);
    return true;
  }

  const modules = inject(ModuleService);
  const store = inject(Store);
  const toast = inject(ToastService);
  const fallback = cancelOrRedirectToApp(route);
  // `replaceUrl` is set if `/modules/{id}` is already in the browser's history. The module's page must then replace
  // this history entry. Otherwise, Back would lead here again.
  const navigation = router.currentNavigation();
  const replaceUrl = navigation?.extras.replaceUrl;
  const info = navigationInfoOf(navigation);

  const openFirstPage = () =>
    store.select(NavigationSelectors.initialising).pipe(
      filter((isLoading) => !isLoading),
      switchMap(() => store.select(NavigationSelectors.firstPage)),
      take(1),
      map((first) => {
        if (!first) throw new Error('No module in the menu has a page.');
        const commands = modules.getRouterCommandsForModule(first);
        return new RedirectCommand(router.createUrlTree(['/', appNameOf(route), ...commands]), { replaceUrl });
      }),
    );

  return modules.getModule(appNameOf(route), moduleId).pipe(
    switchMap((module) => modules.handleModule(module, { info, replaceUrl })),
    map(() => fallback),
    catchError((error: unknown) => {
      if (info !== 'to home' || error instanceof ReloadRequiredError) throw error;
      return openFirstPage();
    }),
    catchError((error: unknown) => {
      if (error instanceof ReloadRequiredError) throw error;
      toast.error('UNAVAILABLE_MODULE_TOAST');
      return of(fallback);
    }),
  );
};

import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { failFast } from '@core/device/scripts/import-script';
import type { RouteData } from '@core/routing/route-data';
import { ROOT_ROUTE_PATHS, ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { appAccessGuard, appNavigationGuard } from '@shell/guards/app-access.guard';
import { sequentialGuard } from '@shell/guards/sequential.guard';
import { AppFailedComponent } from './app-failed/app-failed.component';
import { appNameGuard, entersAnotherApp, startEventWhileCodeLoads } from './guards/app-name.guard';
import { deeplinkNotificationGuard } from './guards/deeplink-notification.guard';
import { moduleGuard } from './guards/module.guard';
import { paintBeforeNavigation } from './guards/paint-before-navigation.guard';
import { rootRedirectGuard } from './guards/root-redirect.guard';
import { AppReloadComponent } from './reload/app-reload.component';
import { loadError404 } from './routes/lazy-page';
import { MODULE_ROUTES } from './routes/module.routes';
import { PAGE_ROUTES } from './routes/page.routes';
import { USER_ROUTES } from './routes/user.routes';

export const loadAppPage = () => failFast(() => import('./layout/app-page.component')).then((m) => m.AppPageComponent);

const MODULE_PATH = `${ROUTE_PATHS.module}/:${ROUTE_PARAMS.moduleId}`;

const EVENT_ROUTES: Routes = [
  // The event's own URL has no page. `AppPageComponent` redirects from there to the home module.
  { path: '', pathMatch: 'full', children: [] },
  ...PAGE_ROUTES,
  // `/modules/{id}` needs a route of its own. If it shared a route with the module's pages, `moduleGuard` wouldn't run
  // for a link from such a page to `/modules/{id}`, because the router skips the guards of a route that stays active.
  { path: MODULE_PATH, pathMatch: 'full', canActivate: [moduleGuard], children: [] },
  {
    path: MODULE_PATH,
    canActivate: [moduleGuard],
    data: { title: { fromSelector: 'module' } } satisfies RouteData,
    children: MODULE_ROUTES,
  },
  { path: ROUTE_PATHS.user, pathMatch: 'full', loadComponent: loadError404 },
  { path: ROUTE_PATHS.user, children: USER_ROUTES },
  {
    path: `${ROUTE_PATHS.deeplinkNotification}/:${ROUTE_PARAMS.deeplinkNotificationId}`,
    canActivate: [sequentialGuard(authenticatedGuard, deeplinkNotificationGuard)],
    children: [],
  },
  {
    path: ROUTE_PATHS.error404,
    loadComponent: loadError404,
    data: { title: { static: 'PAGE_TITLE_NOT_FOUND' } } satisfies RouteData,
  },
  { path: '**', loadComponent: loadError404 },
];

export const APP_ROUTES: Routes = [
  {
    path: '',
    canActivate: [rootRedirectGuard],
    // Also runs the guard for a link from an event to "/". By default, the router would skip the guard, because this
    // route stays active.
    runGuardsAndResolvers: (_, to) => !to.firstChild,
    children: [
      {
        path: ROOT_ROUTE_PATHS.container,
        loadComponent: () =>
          failFast(() => import('./container-page/container-page.component')).then((m) => m.ContainerPageComponent),
        data: { title: { static: 'PAGE_TITLE_CONTAINER' } } satisfies RouteData,
      },
      {
        path: `${ROOT_ROUTE_PATHS.failedToLoad}/:${ROUTE_PARAMS.appName}`,
        // Not lazy, because this page must open even if no more code can be loaded.
        component: AppFailedComponent,
        data: { title: { static: 'PAGE_TITLE_APP_FAILED' } } satisfies RouteData,
      },
      { path: ROOT_ROUTE_PATHS.appReload, component: AppReloadComponent },
      {
        path: `:${ROUTE_PARAMS.appName}`,
        loadComponent: loadAppPage,
        canMatch: [paintBeforeNavigation, startEventWhileCodeLoads],
        canActivate: [sequentialGuard(appNameGuard, appAccessGuard)],
        canActivateChild: [appNavigationGuard],
        runGuardsAndResolvers: entersAnotherApp,
        children: EVENT_ROUTES,
      },
    ],
  },
];

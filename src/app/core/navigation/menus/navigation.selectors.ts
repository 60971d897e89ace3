import { parseId } from '@core/api/http/api-path';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { getRouterSelectors } from '@ngrx/router-store';
import { createSelector } from '@ngrx/store';
import { hasPage } from '../modules/has-page';
import { navigationFeature } from './navigation.reducer';

const { selectInitialising: initialising, selectModules: allModules } = navigationFeature;

const modules = createSelector(allModules, (all = []) =>
  all.filter((module) => module.is_visible).sort((a, b) => a.order - b.order),
);

const firstPage = createSelector(modules, (menu) => menu.find(({ type }) => hasPage(type)));

export const NavigationSelectors = {
  /** The menu: the visible modules, in the event's order. */
  modules,
  firstPage,
  /** The module that the event opens with: the organiser's choice or, without one, the first page of the menu. */
  homeId: createSelector(AppCoreSelectors.selectAppSettings, firstPage, (settings, first) =>
    settings?.homepage ? settings.homepage.id : first?.id,
  ),
  modulesLoaded: createSelector(allModules, (all) => all !== undefined),
  initialising,
  modulesFailed: createSelector(initialising, allModules, (isLoading, all) => !isLoading && all === undefined),
  rightSidebarItems: navigationFeature.selectRightSidebarItems,
  leftSidebarCollapsed: navigationFeature.selectLeftSidebarCollapsed,
  tabbarModules: createSelector(modules, AppCoreSelectors.selectAppSettings, (menu, settings) =>
    (settings?.menu_settings?.tab_menu_items ?? []).flatMap((id) => menu.filter((module) => module.id === id)),
  ),
  /** The name of the module in the URL, even if the module is hidden. */
  moduleTitle: createSelector(
    allModules,
    getRouterSelectors().selectRouteParam(ROUTE_PARAMS.moduleId),
    (all, moduleId) => all?.find(({ id }) => id === parseId(moduleId))?.name,
  ),
};

import { AppCoreActions } from '@core/app/app-core.actions';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { AppModuleRecord } from '../modules/module.model';
import { NavigationApiActions, NavigationUiActions } from './navigation-ui.actions';
import type { RightSidebarItem } from './navigation.model';

/** What the menus show. Named by its slice; moves between pages are `NavigationActions` in `core/routing`. */
interface NavigationState {
  /** Every module as the server listed it, hidden ones included; nothing until the list has arrived. */
  modules: AppModuleRecord[] | undefined;
  initialising: boolean;
  rightSidebarItems: RightSidebarItem[];
  leftSidebarCollapsed: boolean;
}

const initialState: NavigationState = {
  modules: undefined,
  initialising: false,
  rightSidebarItems: [],
  leftSidebarCollapsed: false,
};

export const navigationFeature = createFeature({
  name: 'navigation',
  reducer: createReducer(
    initialState,
    on(NavigationUiActions.created, (state) => ({ ...state, initialising: true })),
    on(NavigationApiActions.getModulesSuccess, (state, { modules }) => ({ ...state, modules, initialising: false })),
    on(NavigationApiActions.getModulesFailure, (state) => ({ ...state, initialising: false })),
    on(NavigationUiActions.setRightSidebarItems, (state, { rightSidebarItems }) => ({ ...state, rightSidebarItems })),
    on(NavigationUiActions.toggleLeftSidebarCollapsed, (state) => ({
      ...state,
      leftSidebarCollapsed: !state.leftSidebarCollapsed,
    })),
    on(NavigationUiActions.setLeftSidebarCollapsed, (state, { collapsed }) => ({
      ...state,
      leftSidebarCollapsed: collapsed,
    })),
    // The app page outlives a change of event, so nothing else would say that the next list is on its way.
    on(AppCoreActions.initialiseApp, () => ({ ...initialState, initialising: true })),
  ),
});

import { AppCoreActions } from '@core/app/app-core.actions';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { AppModuleRecord } from '../modules/module.model';
import { NavigationApiActions, NavigationUiActions } from './navigation-ui.actions';
import type { RightSidebarItem } from './navigation.model';

/** The state of the menus. For navigation between pages, see `NavigationActions` in `core/routing`. */
interface NavigationState {
  /** All modules as the server has listed them, including hidden modules. Undefined until the list has loaded. */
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
    // Sets `initialising`, because the next event's modules are about to load. `AppPageComponent` stays open, so it
    // doesn't dispatch `created` again.
    on(AppCoreActions.initialiseApp, () => ({ ...initialState, initialising: true })),
  ),
});

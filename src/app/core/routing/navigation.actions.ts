import { createActionGroup, props } from '@ngrx/store';
import type { NavigationExtrasWithInfo } from './navigation-info';

export interface NavigationTarget {
  /**
   * The segments of the page's URL after the base path, which each action below names. A string that contains "/"
   * counts as several segments.
   */
  urlSegments: readonly (string | number)[];
  extras?: NavigationExtrasWithInfo;
}

/** Navigates from code. Menus and other links use the router's own directives. */
export const NavigationActions = createActionGroup({
  source: 'Navigation',
  events: {
    /** Opens a page under `/{app}/modules/`. */
    'Go To App Module': props<NavigationTarget>(),
    /** Opens a page under `/{app}/modules/{current module}/`. */
    'Go To App Module Page': props<NavigationTarget>(),
    /** Opens a page under `/{app}/`. */
    'Go To App Page': props<NavigationTarget>(),
    /** Opens a page under `/{app}/user/`. */
    'Go To App User Page': props<NavigationTarget>(),
    /** Opens any page: the base path is `/`. Also closes the top modal. */
    'Go To Page': props<NavigationTarget>(),
  },
});

import { createActionGroup, props } from '@ngrx/store';
import type { NavigationExtrasWithInfo } from './navigation-info';

export interface NavigationTarget {
  /** Relative to the path that is given at each action below. A text that contains "/" counts as several segments. */
  urlSegments: readonly (string | number)[];
  extras?: NavigationExtrasWithInfo;
}

/** Navigates from code. Menus and other links use the router's own directives. */
export const NavigationActions = createActionGroup({
  source: 'Navigation',
  events: {
    /** Below `/{app}/modules/`. */
    'Go To App Module': props<NavigationTarget>(),
    /** Below `/{app}/modules/{current module}/`. */
    'Go To App Module Page': props<NavigationTarget>(),
    /** Below `/{app}/`. */
    'Go To App Page': props<NavigationTarget>(),
    /** Below `/{app}/user/`. */
    'Go To App User Page': props<NavigationTarget>(),
    /** From the root; also closes the top modal. */
    'Go To Page': props<NavigationTarget>(),
  },
});

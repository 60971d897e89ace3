import { createActionGroup, props } from '@ngrx/store';
import type { NavigationExtrasWithInfo } from './navigation-info';

export interface NavigationTarget {
  /** Relative to the place that the action names. A text that holds "/" counts as several segments. */
  urlSegments: readonly (string | number)[];
  extras?: NavigationExtrasWithInfo;
}

/** How code moves the user. Menus and other links use the router's own directives. */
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

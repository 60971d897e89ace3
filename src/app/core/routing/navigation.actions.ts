import type { NavigationExtras } from '@angular/router';
import { createActionGroup, props } from '@ngrx/store';

export interface NavigationTarget {
  /** Relative to the place that the action names. A text that holds "/" counts as several segments. */
  urlSegments: readonly (string | number)[];
  extras?: NavigationExtras;
}

/** Goes with a navigation as its `info`: if the home module cannot be opened, the first page of the menu is. */
export const TO_HOME = 'to home';

/**
 * Goes with a navigation as its `info`: its user has tapped something. If that leads to the page on show, the page is
 * read again. A move that the app makes by itself, such as after a failure, must not say so, or it could repeat itself.
 */
export const BY_TAP = 'by tap';

/** As `BY_TAP`, but through a menu. The page takes the place of the one on show in the app's own history. */
export const FROM_MENU = 'from menu';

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

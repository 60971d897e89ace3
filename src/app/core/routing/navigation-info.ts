import type { Navigation, NavigationExtras } from '@angular/router';

/**
 * Its user has tapped something. If that leads to the page on show, the page is read again. A move that the app makes by
 * itself, such as after a failure, must not say so, or it could repeat itself.
 */
export const BY_TAP = 'by tap';

/** As `BY_TAP`, but through a menu. The page takes the place of the one on show in the app's own history. */
export const FROM_MENU = 'from menu';

/** If the home module cannot be opened, the first page of the menu is. */
export const TO_HOME = 'to home';

/** It leads back, as the browser's own Back does. */
export const WAY_BACK = 'way back';

/** It is no move: a page keeps its state in the address. */
export const REWRITE = 'query rewrite';

/** The page asked for lacks code that may still come. */
export const MAY_STILL_COME = 'may still come';

/** The page is left for a new document at this address. */
export interface NextDocument {
  url: string;
  /** Takes the place of the address on show, which Back should not lead to. */
  replaceUrl?: boolean;
}

/** What a navigation tells of itself, as its `info`. A function is called once the page on show has agreed to be left. */
export type NavigationInfo =
  | typeof BY_TAP
  | typeof FROM_MENU
  | typeof TO_HOME
  | typeof WAY_BACK
  | typeof REWRITE
  | typeof MAY_STILL_COME
  | NextDocument
  | (() => void);

export type InformedExtras = NavigationExtras & { info?: NavigationInfo };

export function infoOf(navigation: Navigation | null): NavigationInfo | undefined {
  return navigation?.extras.info as NavigationInfo | undefined;
}

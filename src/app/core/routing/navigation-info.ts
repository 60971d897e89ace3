import type { Navigation, NavigationExtras } from '@angular/router';

/** What a navigation tells of itself, as the router's `info`. */
export type NavigationInfo =
  /**
   * Its user has tapped something. If that leads to the page on show, the page is read again. A move that the app makes by
   * itself, such as after a failure, must not say so, or it could repeat itself.
   */
  | 'by tap'
  /** The same, but through a menu. The page takes the place of the one on show in the app's own history. */
  | 'from menu'
  /** If the home module cannot be opened, the first page of the menu is. */
  | 'to home'
  /** It leads back, as the browser's own Back does. */
  | 'way back'
  /** It is no move: a page keeps its state in the address. */
  | 'query rewrite'
  /** It gives way to what was meant, as a list does to its only entry. To whoever counts pages, both are one. */
  | 'same page'
  /** The page asked for lacks code that may still come. */
  | 'may still come'
  /** The page closes because the app is about to reload. */
  | NextDocument
  /** To be called once the page on show has agreed to be left. */
  | (() => void);

export interface NextDocument {
  url: string;
  /** Takes the place of the address on show, which Back should not lead to. */
  replaceUrl?: boolean;
}

export type InformedExtras = NavigationExtras & { info?: NavigationInfo };

export function navigationInfoOf(navigation: Navigation | null): NavigationInfo | undefined {
  return navigation?.extras.info as NavigationInfo | undefined;
}

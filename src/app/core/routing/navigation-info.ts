import type { Navigation, NavigationExtras } from '@angular/router';

/** Why the app navigates, in the router's `info`. */
export type NavigationInfo =
  /**
   * The user tapped something. If the target is the current page, its data is reloaded. Don't set this for automatic
   * navigations, such as after a failed request. A reload that keeps failing would cause an infinite loop.
   */
  | 'by tap'
  /** Like "by tap", but in a menu. In the app's own history, the new page replaces the current one. */
  | 'from menu'
  /** Opens the event's home module. If that fails, the menu's first page opens instead. */
  | 'to home'
  /** Goes back in the app's own history, not in the browser's. */
  | 'back'
  /** Only the query changes, because the current page keeps its state there. */
  | 'query rewrite'
  /** A page redirects to another, such as a list to its only entry. Analytics count both as one page. */
  | 'same page'
  /** The requested page's code failed to load, but a retry may succeed without a reload of the app. */
  | 'retry may succeed'
  /** The app reloads, and then opens a URL. */
  | ReloadTarget
  /** A callback that runs before another event opens, if the current page allows the navigation. */
  | (() => void);

export interface ReloadTarget {
  url: string;
  /** Set if the browser's Back button must not lead to the current URL. */
  replaceUrl?: boolean;
}

export type NavigationExtrasWithInfo = NavigationExtras & { info?: NavigationInfo };

export function navigationInfoOf(navigation: Navigation | null): NavigationInfo | undefined {
  return navigation?.extras.info as NavigationInfo | undefined;
}

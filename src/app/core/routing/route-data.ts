import type { ActivatedRouteSnapshot } from '@angular/router';

export type TitleSelectorKey =
  | 'challengeDetail'
  | 'companyDetail'
  | 'infoPageDetail'
  | 'livePollDetail'
  | 'mapDetail'
  | 'module'
  | 'noteDetail'
  | 'peopleDetail'
  | 'pollDetail'
  | 'portalDetail'
  | 'qandaDetail'
  | 'sessionDetail';

/** A route's `data`, which the routes below it inherit. It is copied into the store, so it holds plain values only. */
export interface RouteData {
  /** The page's part of the tab title: a translation key, or a selector given to `provideTitleSelector`. */
  title?: { static: string } | { fromSelector: TitleSelectorKey };
  /** Moves keyboard focus to the main region once the navigation has ended. */
  focusMainOnNavigate?: boolean;
}

export function deepestRouteData(route: ActivatedRouteSnapshot): RouteData {
  return route.firstChild ? deepestRouteData(route.firstChild) : route.data;
}

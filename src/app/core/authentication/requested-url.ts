import { inject } from '@angular/core';
import { PRIMARY_OUTLET, Router, type UrlTree } from '@angular/router';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { isOutsideEvents } from '@core/routing/path-segments';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { withoutSsoToken } from './sso-token';

const PUBLIC_PAGES: string[] = [
  ROUTE_PATHS.login,
  ROUTE_PATHS.verifyEmail,
  ROUTE_PATHS.passwordReset,
  ROUTE_PATHS.pwaInstall,
];

const pageBelowEvent = ({ root }: UrlTree) => root.children[PRIMARY_OUTLET]?.segments[1]?.path;

export function isPublicPage(url: UrlTree): boolean {
  return PUBLIC_PAGES.includes(pageBelowEvent(url) ?? '');
}

/** Also true for pages outside events, which appear before an event is open. */
export function isPublicOrOutsideEvents(url: UrlTree): boolean {
  return isPublicPage(url) || isOutsideEvents(String(url));
}

/** False for a bare `/{app}`. */
export function hasPagePath(url: UrlTree): boolean {
  return pageBelowEvent(url) !== undefined;
}

/**
 * The returned function provides the URL that the user has requested, without any single sign-on token. While a
 * navigation or a reload of the app is pending, this is the URL that is about to open, and otherwise the current URL.
 */
export function injectRequestedUrl(): () => UrlTree {
  const router = inject(Router);
  return () => {
    const navigation = router.currentNavigation();
    const info = navigationInfoOf(navigation ?? router.lastSuccessfulNavigation());
    if (typeof info === 'object') return withoutSsoToken(router.parseUrl(info.url));
    return withoutSsoToken(navigation?.extractedUrl ?? router.parseUrl(router.url));
  };
}

import { inject } from '@angular/core';
import { Router, type CanActivateFn, type UrlTree } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { Store } from '@ngrx/store';
import { ROUTE_PATHS } from '../routing/route-paths';
import { AuthenticationActions } from './authentication.actions';
import { AuthenticationSelectors } from './authentication.selectors';
import { isReopenedPage, lastUsernameStorage } from './last-user';

/**
 * Opens the page for a logged-in user. Redirects anyone else to the login page, which opens the requested page after
 * the login.
 */
export const authenticatedGuard: CanActivateFn = (_route, { url }) =>
  inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated)() || injectLoginRedirect()(url);

/** The returned function stores the URL that opens after the login, and returns a redirect to the login page. */
export function injectLoginRedirect(): (redirectUrl: string | undefined) => UrlTree {
  const store = inject(Store);
  const router = inject(Router);
  const appName = injectAppName();
  return (redirectUrl) => {
    const askedBy = isReopenedPage(router) ? lastUsernameStorage(appName()).read() : undefined;
    if (redirectUrl) store.dispatch(AuthenticationActions.setRedirectUrl({ redirectUrl, askedBy }));
    return router.createUrlTree(['/', appName(), ROUTE_PATHS.login]);
  };
}

import { inject } from '@angular/core';
import { Router, type CanActivateFn, type UrlTree } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { Store } from '@ngrx/store';
import { ROUTE_PATHS } from '../routing/route-paths';
import { AuthenticationActions } from './authentication.actions';
import { AuthenticationSelectors } from './authentication.selectors';
import { isReopenedPage, lastUser } from './last-user';

/**
 * Opens the page for a logged-in user. Redirects anyone else to the login page, which opens the requested page after
 * the login.
 */
export const authenticatedGuard: CanActivateFn = (_route, { url }) =>
  inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated)() || injectLoginRedirect()(url);

/** Returns a function that creates the URL of the login page, and stores the URL to open after the login. */
export function injectLoginRedirect(): (redirectUrl: string | undefined) => UrlTree {
  const store = inject(Store);
  const router = inject(Router);
  const appName = injectAppName();
  return (redirectUrl) => {
    const askedBy = isReopenedPage(router) ? lastUser(appName()).read() : undefined;
    if (redirectUrl) store.dispatch(AuthenticationActions.setRedirectUrl({ redirectUrl, askedBy }));
    return router.createUrlTree(['/', appName(), ROUTE_PATHS.login]);
  };
}

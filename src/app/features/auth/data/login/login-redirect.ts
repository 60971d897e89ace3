import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';
import { urlInsideEvent } from './url-inside-event';

/**
 * Returns a function to call after the login. That function returns the URL to open, and removes it from the store.
 * Pass it the `redirect` parameter of the login page's URL, which takes precedence over the stored URL.
 */
export function injectTakeRedirectUrl() {
  const store = inject(Store);
  const appName = injectAppName();
  const storedUrl = store.selectSignal(AuthenticationSelectors.selectOwnRedirectUrl);
  return (requestedUrl?: string | null): string | undefined => {
    const target = requestedUrl || storedUrl();
    if (target) store.dispatch(AuthenticationActions.setRedirectUrl({}));
    return urlInsideEvent(target, appName());
  };
}

/** Redirects logged-in users from the login page to the page that the login would have opened. */
export const loggedInRedirectGuard: CanActivateFn = ({ queryParamMap }) => {
  const isLoggedIn = inject(Store).selectSignal(AuthenticationSelectors.selectHasAppAccessAndAuthenticated);
  const appName = injectAppName();
  const takeRedirectUrl = injectTakeRedirectUrl();
  if (!isLoggedIn()) return true;
  return inject(Router).parseUrl(takeRedirectUrl(queryParamMap.get('redirect')) ?? `/${appName()}`);
};

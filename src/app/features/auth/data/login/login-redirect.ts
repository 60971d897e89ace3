import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';
import { urlInsideEvent } from './url-inside-event';

/**
 * Returns a function that gives the page for which the user has logged in, and forgets it. The login page's address
 * names it, or it was noted on the way.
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

/** Leads users who are logged in past the login page, to where the login would have led them. */
export const loggedInRedirectGuard: CanActivateFn = ({ queryParamMap }) => {
  const isLoggedIn = inject(Store).selectSignal(AuthenticationSelectors.selectHasAppAccessAndAuthenticated);
  const appName = injectAppName();
  const takeRedirectUrl = injectTakeRedirectUrl();
  if (!isLoggedIn()) return true;
  return inject(Router).parseUrl(takeRedirectUrl(queryParamMap.get('redirect')) ?? `/${appName()}`);
};

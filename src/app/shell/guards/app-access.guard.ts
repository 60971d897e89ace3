import { inject } from '@angular/core';
import { RedirectCommand, Router, type CanActivateFn } from '@angular/router';
import { injectLoginRedirect } from '@core/authentication/authenticated.guard';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { isPublicPage, hasPagePath } from '@core/authentication/requested-url';
import { SSO_TOKEN_PARAM, withoutSsoToken } from '@core/authentication/sso-token';
import { Store } from '@ngrx/store';
import { first, map } from 'rxjs';

/** Redirects to the login page if the user has no access, unless the requested page is public, like the login page. */
export const appAccessGuard: CanActivateFn = (_route, { url }) => {
  const store = inject(Store);
  const hasAppAccess = store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  const toLogin = injectLoginRedirect();
  const target = inject(Router).parseUrl(url);

  return store.select(AuthenticationSelectors.selectSsoHasSettled).pipe(
    first(Boolean),
    map(() => {
      // By now, the app has tried to log in with the single sign-on token. Removes the token from the URL, so that
      // neither the browser's history nor the URL to open after a login contains it.
      if (target.queryParamMap.has(SSO_TOKEN_PARAM)) {
        return new RedirectCommand(withoutSsoToken(target), { replaceUrl: true });
      }
      return hasAppAccess() || isPublicPage(target) || toLogin(hasPagePath(target) ? url : undefined);
    }),
  );
};

/**
 * Guards navigations within an event. If the event is open to visitors, allows all navigations, and cancels a login
 * that the user leaves unfinished. A user who is already logged in stays logged in, even if organisers have since
 * tightened the requirements for logins. In other events, checks access, because the browser's Back button or a link
 * may lead from the login page into the event.
 */
export const appNavigationGuard: CanActivateFn = (route, state) => {
  const store = inject(Store);
  const read = <Value>(selector: (state: object) => Value) => store.selectSignal(selector)();
  const isOpen = read(AuthenticationSelectors.selectIsOpenToVisitors);
  if (!isOpen || isPublicPage(inject(Router).parseUrl(state.url))) return appAccessGuard(route, state);

  const isLoginUnfinished =
    !read(AuthenticationSelectors.selectHasAppAccess) && !read(AuthenticationSelectors.selectAuthenticatedPerson);
  if (isLoginUnfinished) store.dispatch(AuthenticationActions.giveUpLogin());
  return true;
};

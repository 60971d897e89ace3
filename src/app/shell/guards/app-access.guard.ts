import { inject } from '@angular/core';
import { RedirectCommand, Router, type CanActivateFn } from '@angular/router';
import { injectLoginRedirect } from '@core/authentication/authenticated.guard';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { isPublicPage, hasPagePath } from '@core/authentication/requested-url';
import { SSO_TOKEN_PARAM, withoutSsoToken } from '@core/authentication/sso-token';
import { Store } from '@ngrx/store';
import { first, map } from 'rxjs';

/** Sends a visitor without access to the login, from any page but those on the way in, such as the login's own. */
export const appAccessGuard: CanActivateFn = (_route, { url }) => {
  const store = inject(Store);
  const hasAppAccess = store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  const toLogin = injectLoginRedirect();
  const target = inject(Router).parseUrl(url);

  return store.select(AuthenticationSelectors.selectSsoHasSettled).pipe(
    first(Boolean),
    map(() => {
      // The token has been spent by now, and must reach neither the history nor the remembered URL.
      if (target.queryParamMap.has(SSO_TOKEN_PARAM)) {
        return new RedirectCommand(withoutSsoToken(target), { replaceUrl: true });
      }
      return hasAppAccess() || isPublicPage(target) || toLogin(hasPagePath(target) ? url : undefined);
    }),
  );
};

/**
 * For moves within the event. Whoever may come in as a visitor may go on as one, also in the middle of a login or once
 * the organisers ask for more. Elsewhere, Back or a link would lead from the login page into the event unchecked.
 */
export const appNavigationGuard: CanActivateFn = (route, state) => {
  const store = inject(Store);
  const read = <Value>(selector: (state: object) => Value) => store.selectSignal(selector)();
  const isOpen = read(AuthenticationSelectors.selectIsOpenToVisitors);
  if (!isOpen || isPublicPage(inject(Router).parseUrl(state.url))) return appAccessGuard(route, state);

  const isBegun =
    !read(AuthenticationSelectors.selectHasAppAccess) && !read(AuthenticationSelectors.selectAuthenticatedPerson);
  if (isBegun) store.dispatch(AuthenticationActions.giveUpLogin());
  return true;
};

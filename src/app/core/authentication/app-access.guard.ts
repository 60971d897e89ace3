import { inject } from '@angular/core';
import { PRIMARY_OUTLET, RedirectCommand, Router, type CanActivateFn } from '@angular/router';
import { Store } from '@ngrx/store';
import { first, map } from 'rxjs';
import { ROUTE_PATHS } from '../routing/route-paths';
import { injectLoginRedirect } from './authenticated.guard';
import { AuthenticationSelectors } from './authentication.selectors';
import { SSO_TOKEN_PARAM, withoutSsoToken } from './sso-token';

const OPEN_PAGES: string[] = [
  ROUTE_PATHS.login,
  ROUTE_PATHS.verifyEmail,
  ROUTE_PATHS.passwordReset,
  ROUTE_PATHS.pwaInstall,
];

/** Keeps everything under `/{app}` but the pages that lead in from a visitor without access. */
export const appAccessGuard: CanActivateFn = (_route, { url }) => {
  const store = inject(Store);
  const hasAppAccess = store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  const toLogin = injectLoginRedirect();
  const target = inject(Router).parseUrl(url);
  const page = target.root.children[PRIMARY_OUTLET]?.segments[1]?.path;

  return store.select(AuthenticationSelectors.selectSsoHasSettled).pipe(
    first(Boolean),
    map(() => {
      // The token has been spent by now, and must reach neither the history nor the remembered URL.
      if (target.queryParamMap.has(SSO_TOKEN_PARAM)) {
        return new RedirectCommand(withoutSsoToken(target), { replaceUrl: true });
      }
      if (hasAppAccess() || (page && OPEN_PAGES.includes(page))) return true;
      return toLogin(page ? url : undefined);
    }),
  );
};

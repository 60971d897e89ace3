import { UrlTree } from '@angular/router';

/** The query parameter in which an identity provider returns the user's token. */
export const SSO_TOKEN_PARAM = 'sso_token';

export function withoutSsoToken({ root, queryParams, fragment }: UrlTree): UrlTree {
  const otherParams = Object.entries(queryParams).filter(([name]) => name !== SSO_TOKEN_PARAM);
  return new UrlTree(root, Object.fromEntries(otherParams), fragment);
}

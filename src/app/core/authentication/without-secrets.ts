import { ROUTE_PATHS } from '@core/routing/route-paths';
import { SSO_TOKEN_PARAM } from './sso-token';

const SECRET_PAGES: readonly string[] = [ROUTE_PATHS.passwordReset, ROUTE_PATHS.verifyEmail];

/** Removes secret tokens from an in-app URL ("/demo/…"), because anyone who reads them could act as the user. */
export function withoutSecrets(url: string): string {
  const [, path = '', query = '', fragment = ''] = /^([^?#]*)\??([^#]*)(.*)$/.exec(url) ?? [];
  const segments = path.split('/');
  if (SECRET_PAGES.includes(segments[2] ?? '')) return segments.slice(0, 3).join('/');
  const otherParams = query.split('&').filter((parameter) => parameter && !parameter.startsWith(`${SSO_TOKEN_PARAM}=`));
  return path + (otherParams.length > 0 ? `?${otherParams.join('&')}` : '') + fragment;
}

import { ROUTE_PATHS } from '@core/routing/route-paths';
import { SSO_TOKEN_PARAM } from './sso-token';

const SECRET_PAGES: readonly string[] = [ROUTE_PATHS.passwordReset, ROUTE_PATHS.verifyEmail];

/** Removes from a URL inside the app ("/demo/…") all tokens that would let a reader act as the user. */
export function withoutSecrets(url: string): string {
  const [, path = '', query = '', fragment = ''] = /^([^?#]*)\??([^#]*)(.*)$/.exec(url) ?? [];
  const segments = path.split('/');
  if (SECRET_PAGES.includes(segments[2] ?? '')) return segments.slice(0, 3).join('/');
  const otherParams = query.split('&').filter((parameter) => parameter && !parameter.startsWith(`${SSO_TOKEN_PARAM}=`));
  return path + (otherParams.length > 0 ? `?${otherParams.join('&')}` : '') + fragment;
}

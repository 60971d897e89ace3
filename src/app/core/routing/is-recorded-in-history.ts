import { pathSegments } from './path-segments';
import { ROOT_ROUTE_PATHS, ROUTE_PATHS } from './route-paths';

const TRANSIENT_PAGES: readonly string[] = [ROUTE_PATHS.login, ROUTE_PATHS.passwordReset, ROUTE_PATHS.pwaInstall];

/** Whether a URL has its own page, and doesn't only redirect to another URL. */
export function isRecordedInHistory(url: string): boolean {
  const [first, page, ...rest] = pathSegments(url);
  if (first === ROOT_ROUTE_PATHS.failedToLoad) return false;
  const isBareModule = page === ROUTE_PATHS.module && rest.length === 1;
  return page !== undefined && !isBareModule;
}

/** Whether Back skips a URL, such as that of the login page. */
export function isSkippedByBack(url: string): boolean {
  return TRANSIENT_PAGES.includes(pathSegments(url)[1] ?? '');
}

import { pathSegments } from './path-segments';
import { ROOT_ROUTE_PATHS, ROUTE_PATHS } from './route-paths';

const TRANSIENT_PAGES: readonly string[] = [ROUTE_PATHS.login, ROUTE_PATHS.passwordReset, ROUTE_PATHS.pwaInstall];

/** Whether the app's own history records a URL. Excludes URLs that only redirect, and the page `/failed-to-load`. */
export function isRecordedInHistory(url: string): boolean {
  const [first, page, ...rest] = pathSegments(url);
  if (first === ROOT_ROUTE_PATHS.failedToLoad) return false;
  const isBareModule = page === ROUTE_PATHS.module && rest.length === 1;
  return page !== undefined && !isBareModule;
}

/** Whether the app's Back button skips a URL, such as the login page's. */
export function isSkippedByBack(url: string): boolean {
  return TRANSIENT_PAGES.includes(pathSegments(url)[1] ?? '');
}

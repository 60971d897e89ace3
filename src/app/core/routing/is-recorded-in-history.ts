import { pathSegments } from './path-segments';
import { ROOT_ROUTE_PATHS, ROUTE_PATHS } from './route-paths';

const TRANSIENT_PAGES: readonly string[] = [ROUTE_PATHS.login, ROUTE_PATHS.passwordReset, ROUTE_PATHS.pwaInstall];

/** Whether a URL shows a page of its own, and does not only forward to another. */
export function isRecordedInHistory(url: string): boolean {
  const [first, page, ...rest] = pathSegments(url);
  if (first === ROOT_ROUTE_PATHS.failedToLoad) return false;
  const isBareModule = page === ROUTE_PATHS.module && rest.length === 1;
  return page !== undefined && !isBareModule;
}

/** Whether Back never returns to a URL, since it is a step on the way in. */
export function isSkippedByBack(url: string): boolean {
  return TRANSIENT_PAGES.includes(pathSegments(url)[1] ?? '');
}

import { ROOT_ROUTE_PATHS } from './route-paths';

/** The segments of a router URL's path, as written: "/demo/modules/3?day=2" gives ["demo", "modules", "3"]. */
export function pathSegments(url: string): string[] {
  const [path = ''] = url.split(/[?#]/);
  return path.split('/').filter(Boolean);
}

/** Whether a router URL leads to a page outside events. */
export function isOutsideEvents(url: string): boolean {
  return Object.values<string | undefined>(ROOT_ROUTE_PATHS).includes(pathSegments(url)[0]);
}

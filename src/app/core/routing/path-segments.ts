import { ROOT_ROUTE_PATHS } from './route-paths';

/** Doesn't decode the segments. "/demo/modules/3?day=2" gives ["demo", "modules", "3"]. */
export function pathSegments(url: string): string[] {
  const [path = ''] = url.split(/[?#]/);
  return path.split('/').filter(Boolean);
}

/** Whether a router URL belongs to no event, such as "/failed-to-load". */
export function isOutsideEvents(url: string): boolean {
  return Object.values<string | undefined>(ROOT_ROUTE_PATHS).includes(pathSegments(url)[0]);
}

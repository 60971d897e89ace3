import { ROOT_ROUTE_PATHS } from './route-paths';

/** Returns the segments of a URL's path, not decoded: ["demo", "modules", "3"] for "/demo/modules/3?day=2". */
export function pathSegments(url: string): string[] {
  const [path = ''] = url.split(/[?#]/);
  return path.split('/').filter(Boolean);
}

/** Whether a router URL belongs to no event, such as "/failed-to-load". */
export function isOutsideEvents(url: string): boolean {
  return Object.values<string | undefined>(ROOT_ROUTE_PATHS).includes(pathSegments(url)[0]);
}

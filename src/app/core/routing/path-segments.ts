/** The segments of a router URL's path, as written: "/demo/modules/3?day=2" gives ["demo", "modules", "3"]. */
export function pathSegments(url: string): string[] {
  const [path = ''] = url.split(/[?#]/);
  return path.split('/').filter(Boolean);
}

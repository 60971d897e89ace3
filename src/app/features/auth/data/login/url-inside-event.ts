// Makes a path a whole address, so that it can be parsed.
const ORIGIN = 'https://app.invalid';

/** The target as a URL inside the event, query and fragment kept; nothing when it leads anywhere else. */
export function urlInsideEvent(target: string | null | undefined, urlName: string): string | undefined {
  if (!target || !/^\/?[^/\\\s]/.test(target)) return undefined;
  // Resolving first means that "/demo/../other" is judged by where it ends up.
  const { pathname, search, hash } = new URL(target.replace(/^\/?/, '/'), ORIGIN);
  const [, app = '', ...page] = pathname.split('/');
  const ownName = encodeURIComponent(urlName);
  if (app.toLowerCase() !== ownName.toLowerCase()) return undefined;
  return ['', ownName, ...page].join('/') + search + hash;
}

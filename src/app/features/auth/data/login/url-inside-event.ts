// A placeholder, because `URL` can't parse a path without an origin.
const ORIGIN = 'https://app.invalid';

/** Returns the target's path, query and fragment, or `undefined` if the target is outside the event. */
export function urlInsideEvent(target: string | null | undefined, urlName: string): string | undefined {
  if (!target || !/^\/?[^/\\\s]/.test(target)) return undefined;
  // Resolves the path first, so that "/demo/../other" counts as "/other".
  const { pathname, search, hash } = new URL(target.replace(/^\/?/, '/'), ORIGIN);
  const [, app = '', ...page] = pathname.split('/');
  const ownName = encodeURIComponent(urlName);
  if (app.toLowerCase() !== ownName.toLowerCase()) return undefined;
  return ['', ownName, ...page].join('/') + search + hash;
}

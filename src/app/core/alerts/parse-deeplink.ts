import { parseId } from '@core/api/http/api-path';
import { ROUTE_PATHS } from '@core/routing/route-paths';

/**
 * Maps the action words of alert links to pages. If a link contains several of these words, the topmost in this list
 * counts.
 */
const ACTION_PAGES = {
  'open-session': ROUTE_PATHS.session,
  'open-module': ROUTE_PATHS.module,
  'open-infopage': ROUTE_PATHS.infoPage,
  'open-company': ROUTE_PATHS.company,
  'open-map': ROUTE_PATHS.map,
  'open-profile': ROUTE_PATHS.person,
  'open-survey': ROUTE_PATHS.poll,
  'open-qanda': ROUTE_PATHS.qanda,
  'open-poll': ROUTE_PATHS.livePoll,
};

export interface ActionLink {
  targetAppUrl: string;
  page: string;
  id: number;
}

/**
 * Parses an alert's link. The action word can be anywhere in the URL. Apart from that, only the query parameters
 * `targetAppUrl` and `id` are used.
 */
export function parseActionLink(url: string): ActionLink | undefined {
  const page = Object.entries(ACTION_PAGES).find(([word]) => url.includes(word))?.[1];
  const { targetAppUrl, id: idText } = splitDeeplink(url.split('?', 2).join('?')).queryParams;
  const id = parseId(idText);
  return page && targetAppUrl && id !== undefined ? { targetAppUrl, page, id } : undefined;
}

/** Splits a link at the first "?". If a query parameter is repeated, its last value counts. */
export function splitDeeplink(link: string): { path: string; queryParams: Record<string, string> } {
  const [path = '', ...query] = link.split('?');
  return { path, queryParams: Object.fromEntries(new URLSearchParams(query.join('?'))) };
}

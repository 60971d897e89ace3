import { environment } from '@environments/environment';
import { apiPath, encodeSegment, renderPath, type ApiPath } from './api-path';
import { modulePath } from './module-path';
import { parseUrl } from './parse-url';

/** URL builders, and the paths that more than one feature uses. */
export const API_URLS = {
  fullUrl: (appName: string, path: ApiPath) =>
    `${environment.API_URL}apps/${encodeSegment(appName)}${renderPath(path)}`,
  fullUrlV2: (appName: string, path: ApiPath) =>
    `${environment.API_URL}v2/apps/${encodeSegment(appName)}${renderPath(path)}`,
  /** For the few requests that don't belong to an event, such as apiPath`users/forgot-password/`. */
  rootUrl: (path: ApiPath) => `${environment.API_URL}${renderPath(path)}`,
  downloadTokenFullUrl: () => `${environment.API_URL}users/get-download-token/`,

  customFields: apiPath`/custom-fields/`,
  customValues: apiPath`/custom-values/`,
  customFieldGroups: apiPath`/custom-field-groups/`,
  editProfile: apiPath`/edit-profile/`,
  peopleModule: (id: number) => modulePath('people', id),
  person: (id: number) => apiPath`/peoples/${id}/`,
  peopleVisibility: apiPath`/peoplevisibility/`,
  socialMediaLinks: apiPath`/social-info/`,
  maps: apiPath`/module-types/map/`,
  emailSurveys: (userId: number) => apiPath`/users/${userId}/email-survey-responses/`,
  livePollGroup: (id: number) => apiPath`/livepollgroups/${id}/`,
  livePollingModule: (id: number) => apiPath`/modules/${id}/livepolling/`,
};

/** The part of a URL's path below `API_URL`, such as "apps/demo/modules/". `undefined` for other URLs. */
export function pathBelowApi(url: string): string | undefined {
  const parsed = parseUrl(url);
  if (!parsed) return undefined;
  const api = new URL(environment.API_URL, document.baseURI);
  const { origin, pathname } = parsed;
  return origin === api.origin && pathname.startsWith(api.pathname) ? pathname.slice(api.pathname.length) : undefined;
}

export function isApiUrl(url: string): boolean {
  return pathBelowApi(url) !== undefined;
}

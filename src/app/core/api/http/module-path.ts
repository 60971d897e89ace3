import { apiPath, type ApiPath } from './api-path';

/** The module types whose pages begin with a request to `modulePath`. This request is prefetched. */
export const PREFETCHED_MODULE_TYPES = [
  'challenge',
  'companies',
  'document',
  'feed',
  'html',
  'livestream',
  'people',
  'qanda',
  'socialmedia',
  'survey',
  'videolibrary',
] as const;

export function modulePath(type: (typeof PREFETCHED_MODULE_TYPES)[number], moduleId: number): ApiPath {
  return apiPath`/modules/${moduleId}/${type}/`;
}

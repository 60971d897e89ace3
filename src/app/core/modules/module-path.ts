import { apiPath, type ApiPath } from '../api/api-path';

/** The types of module whose page first asks for the module. */
export const ASKED_FOR_MODULES = [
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

export function modulePath(type: (typeof ASKED_FOR_MODULES)[number], moduleId: number): ApiPath {
  return apiPath`/modules/${moduleId}/${type}/`;
}

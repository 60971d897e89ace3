import type { Document } from '@core/api/models/document.model';
import { eventState } from '../../platform/event';
import { pictures } from '../../platform/pictures';

const LIBRARY: [name: string, mimetype: string, illustrated?: true][] = [
  ['Delegate guide', 'application/pdf', true],
  ['State of the Cities: annual report', 'application/pdf', true],
  ['Opening keynote slides', 'application/vnd.ms-powerpoint'],
  ['Street tree census: open data', 'application/vnd.ms-excel'],
  ['Harbour district master plan', 'image/png', true],
  ['Workshop pack: designing the fifteen-minute neighbourhood', 'application/msword'],
  ['Step-free routes and quiet rooms', 'application/pdf'],
  ['Code of conduct', 'application/pdf'],
];

/** Ids 1 to 8. Records of sessions, people, companies and posters contain some of these documents. */
export const documentsOf = eventState((event) =>
  LIBRARY.map(([name, mimetype, illustrated], index): Required<Document> => ({
    id: index + 1,
    name,
    mimetype,
    icon_toggle: illustrated ? 'img' : 'icon',
    thumbnail: illustrated ? pictures(event).scene(index + 30) : null,
    link: `${event.platform.apiOrigin}/api/apps/${event.name}/documents/${index + 1}/download/`,
    available_languages: [],
  })),
);

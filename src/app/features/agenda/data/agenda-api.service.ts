import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/api-client.service';
import { apiPath } from '@core/api/api-path';
import { map } from 'rxjs';
import type { AgendaModuleSettings } from './agenda.model';
import type { ExpandedSession, SessionListItem, SessionPlaces, SessionRecord } from './session.model';

export const AGENDA_API_PATHS = {
  module: (moduleId: number) => apiPath`/modules/${moduleId}/agenda/`,
  sessionsForModule: (moduleId: number) => apiPath`/modules/${moduleId}/agenda/sessions/`,
  sessionOfModule: (moduleId: number, sessionId: number) => apiPath`/modules/${moduleId}/agenda/sessions/${sessionId}/`,
  session: (sessionId: number) => apiPath`/sessions/${sessionId}/`,
  subscribe: (sessionId: number) => apiPath`/sessions/${sessionId}/subscribe/`,
  unsubscribe: (sessionId: number) => apiPath`/sessions/${sessionId}/unsubscribe/`,
  iCal: (moduleId: number) => apiPath`/modules/${moduleId}/agenda/sessions/ical/`,
  iCalPersonal: apiPath`/download-personal-agenda/`,
};

const LIST_EXPAND = 'tracks,location';
const LIST_FIELDS = (
  [
    'capacity',
    'end',
    'hide_end_time',
    'hide_start_time',
    'id',
    'list_row_bk_colour',
    'list_row_text_colour',
    'remaining_places',
    'start',
    'tile_image',
    'title',
    'location',
    'location_name',
    'tracks',
    'subtitle',
    'speakers',
    'chat_enabled',
    'livestream',
    'video',
    'qanda',
    'livepoll',
  ] satisfies (keyof SessionListItem)[]
).join();

@Service()
export class AgendaApiService {
  private readonly api = inject(ApiClient);

  getAgendaModule(appName: string, moduleId: number) {
    return this.api.get<AgendaModuleSettings>(appName, AGENDA_API_PATHS.module(moduleId));
  }

  /** The sessions that start from `start` up to, but not at, `end`. */
  getSessionsForDateRange(appName: string, moduleId: number, start: string, end: string) {
    return this.api.get<SessionListItem[]>(appName, AGENDA_API_PATHS.sessionsForModule(moduleId), {
      expand: LIST_EXPAND,
      start__gte: start,
      start__lt: end,
      fields: LIST_FIELDS,
    });
  }

  getSessionsForSearch(appName: string, moduleId: number, term: string) {
    return this.api.get<SessionListItem[]>(appName, AGENDA_API_PATHS.sessionsForModule(moduleId), {
      expand: LIST_EXPAND,
      fields: LIST_FIELDS,
      search: term,
    });
  }

  getExpandedSession(appName: string, moduleId: number, sessionId: number) {
    return this.api.get<ExpandedSession>(appName, AGENDA_API_PATHS.sessionOfModule(moduleId, sessionId), {
      expand: 'speakers,documents',
      fields: 'id,speakers,documents',
    });
  }

  getFullSession(appName: string, moduleId: number, sessionId: number) {
    return this.api.get<SessionRecord>(appName, AGENDA_API_PATHS.sessionOfModule(moduleId, sessionId), {
      expand: '~all',
    });
  }

  /** Only what it broadcasts, for someone who holds the rest. */
  getLiveStreamOfSession(appName: string, moduleId: number, sessionId: number) {
    const path = AGENDA_API_PATHS.sessionOfModule(moduleId, sessionId);
    return this.api
      .get<Pick<SessionRecord, 'livestream'>>(appName, path, { expand: '~all', fields: 'id,livestream' })
      .pipe(map(({ livestream }) => livestream));
  }

  /** For a session whose module is not known. Its relations come unexpanded. */
  getSession(appName: string, sessionId: number) {
    return this.api.get<Pick<SessionRecord, 'id' | 'agenda'>>(appName, AGENDA_API_PATHS.session(sessionId));
  }

  addSessionToSchedule(appName: string, sessionId: number) {
    return this.api.post<SessionPlaces>(appName, AGENDA_API_PATHS.subscribe(sessionId));
  }

  removeSessionFromSchedule(appName: string, sessionId: number) {
    return this.api.post<SessionPlaces>(appName, AGENDA_API_PATHS.unsubscribe(sessionId));
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { AGENDA_API_PATHS, LIST_QUERY, rangeQuery } from './agenda-requests';
import type { AgendaModuleSettings } from './agenda.model';
import type { ExpandedSession, SessionListItem, SessionPlaces, SessionRecord } from './session.model';

@Service()
export class AgendaApiService {
  private readonly api = inject(ApiClient);

  getAgendaModule(appName: string, moduleId: number) {
    return this.api.get<AgendaModuleSettings>(appName, AGENDA_API_PATHS.module(moduleId));
  }

  getSessionsForDateRange(appName: string, moduleId: number, start: string, end: string) {
    return this.api.get<SessionListItem[]>(
      appName,
      AGENDA_API_PATHS.sessionsForModule(moduleId),
      rangeQuery(start, end),
    );
  }

  getSessionsForSearch(appName: string, moduleId: number, term: string) {
    return this.api.get<SessionListItem[]>(appName, AGENDA_API_PATHS.sessionsForModule(moduleId), {
      ...LIST_QUERY,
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

  /**
   * Returns a session's capacity, its free places and the id of its agenda module, for callers that know only the
   * session's id.
   */
  getSession(appName: string, sessionId: number) {
    return this.api.get<SessionPlaces & Pick<SessionRecord, 'agenda'>>(appName, AGENDA_API_PATHS.session(sessionId));
  }

  addSessionToSchedule(appName: string, sessionId: number) {
    return this.api.post<SessionPlaces>(appName, AGENDA_API_PATHS.subscribe(sessionId));
  }

  removeSessionFromSchedule(appName: string, sessionId: number) {
    return this.api.post<SessionPlaces>(appName, AGENDA_API_PATHS.unsubscribe(sessionId));
  }
}

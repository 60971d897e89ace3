import { apiPath, parseWholeId } from '@core/api/api-path';
import type { FirstRequests } from '@core/early/first-requests';
import { dayRange, initialDay, localDaysOf } from './agenda-days';
import type { AgendaModuleSettings } from './agenda.model';
import type { SessionListItem } from './session.model';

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

/** Asks for what a list shows of each session, and nothing else. */
export const LIST_QUERY = { expand: 'tracks,location', fields: LIST_FIELDS };

/** The sessions that start from `start` up to, but not at, `end`. */
export const rangeQuery = (start: string, end: string) => ({ ...LIST_QUERY, start__gte: start, start__lt: end });

/**
 * The day that the page will probably open on. The days of an agenda hardly ever change. So the sessions are asked for
 * at once, for the day that the last visit's days suggest.
 */
export function likelyDay(lastDays: unknown, wanted: number | undefined): number | undefined {
  return Array.isArray(lastDays) ? initialDay(lastDays.filter(Number.isInteger), wanted) : undefined;
}

export const askForAgenda: FirstRequests = async (ask, moduleId, address, lastDays) => {
  const wanted = parseWholeId(address.get('activeDate'));
  const askForSessions = (day: number | undefined) =>
    day !== undefined && void ask(AGENDA_API_PATHS.sessionsForModule(moduleId), rangeQuery(...dayRange(day)));

  const likely = likelyDay(lastDays, wanted);
  askForSessions(likely);
  const { utc_start_times } = await ask<AgendaModuleSettings>(AGENDA_API_PATHS.module(moduleId));
  const days = localDaysOf(utc_start_times);
  const day = initialDay(days, wanted);
  if (day !== likely) askForSessions(day);
  return days;
};

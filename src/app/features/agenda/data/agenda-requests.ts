import { apiPath, parseWholeId } from '@core/api/http/api-path';
import type { FirstRequests } from '@core/api/prefetch/first-requests';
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

/** Limits the response to the fields that a list shows. */
export const LIST_QUERY = { expand: 'tracks,location', fields: LIST_FIELDS };

/** Returns the query for the sessions that start between `start` (inclusive) and `end` (exclusive). */
export const rangeQuery = (start: string, end: string) => ({ ...LIST_QUERY, start__gte: start, start__lt: end });

/**
 * Predicts which day the page will show first, from the days that were stored on the last visit. An agenda's days
 * hardly ever change, so the sessions can be fetched before the module is loaded.
 */
export function likelyDay(previousDays: unknown, requested: number | undefined): number | undefined {
  return Array.isArray(previousDays) ? initialDay(previousDays.filter(Number.isInteger), requested) : undefined;
}

export const prefetchAgenda: FirstRequests = async (prefetch, moduleId, query, previousDays) => {
  const requestedDay = parseWholeId(query.get('activeDate'));
  const prefetchSessions = (day: number | undefined) =>
    day !== undefined && void prefetch(AGENDA_API_PATHS.sessionsForModule(moduleId), rangeQuery(...dayRange(day)));

  const expectedDay = likelyDay(previousDays, requestedDay);
  prefetchSessions(expectedDay);
  const { utc_start_times } = await prefetch<AgendaModuleSettings>(AGENDA_API_PATHS.module(moduleId));
  const days = localDaysOf(utc_start_times);
  const day = initialDay(days, requestedDay);
  if (day !== expectedDay) prefetchSessions(day);
  return days;
};

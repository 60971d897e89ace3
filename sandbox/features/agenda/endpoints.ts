import type { AgendaModuleSettings } from '@features/agenda/data/agenda.model';
import type { SessionPlaces, SessionRecord } from '@features/agenda/data/session.model';
import type { Context } from 'hono';
import { filterBySearchTerm } from '../../http/paging';
import { findByIdOr404, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { calendarFile } from './calendar-file';
import { TRACKS } from './programme';
import { agendaSettingsOf, scheduleOf, sessionsOf } from './records';

export function registerAgendaEndpoints({ api }: Routers): void {
  api.get('/modules/:module/agenda/', (c) => {
    const sessions = sessionsInModule(c);
    const names = new Map(
      sessions.flatMap(({ location }) => location ?? []).map((place) => [place.id, place.location_name]),
    );
    return c.json({
      ...agendaSettingsOf(c.var.event),
      utc_start_times: sessions.map(({ start }) => start),
      filter_options: { tracks: Object.values(TRACKS), locations: [...names].map(([id, name]) => ({ id, name })) },
    } satisfies AgendaModuleSettings);
  });

  api.get('/modules/:module/agenda/sessions/', (c) => {
    const matches = filterBySearchTerm(sessionsInModule(c), c.req.query('search'), ({ title, subtitle }) => [
      title,
      subtitle,
    ]);
    return c.json(filterByStartRange(c, matches).map((session) => selectFields(c, session)));
  });
  api.get('/modules/:module/agenda/sessions/ical/', (c) => calendarFile('agenda', sessionsInModule(c)));
  api.get('/modules/:module/agenda/sessions/:id{\\d+}/', (c) =>
    c.json(selectFields(c, findByIdOr404(sessionsInModule(c), c.req.param('id')))),
  );

  api.get('/sessions/:id/', (c) => c.json(selectFields(c, findByIdOr404(sessionsOf(c.var.event), c.req.param('id')))));
  api.post('/sessions/:id/subscribe/', (c) => c.json(setAttending(c, true)));
  api.post('/sessions/:id/unsubscribe/', (c) => c.json(setAttending(c, false)));

  const ownSchedule = (c: Context<EventEnv>) => scheduleOf(c.var.event, requirePerson(c));
  api.get('/scheduled-items/', (c) => c.json(filterByStartRange(c, ownSchedule(c))));
  api.get('/scheduled-items/dates/', (c) => c.json(ownSchedule(c).map(({ start }) => start)));
  api.get('/download-personal-agenda/', (c) => calendarFile('my-schedule', ownSchedule(c)));
}

function sessionsInModule(c: Context<EventEnv>): SessionRecord[] {
  const { module } = agendaSettingsOf(c.var.event);
  return String(module) === c.req.param('module') ? sessionsOf(c.var.event) : throwHttpError(404, 'Not found.');
}

export function filterByStartRange<Row extends { start: string }>(c: Context<EventEnv>, rows: Row[]): Row[] {
  const timeParameter = (name: string, fallback: number) => {
    const text = c.req.query(name);
    return text === undefined ? fallback : Date.parse(text) || throwHttpError(400, { [name]: ['Expected a time.'] });
  };
  const from = timeParameter('start__gte', -Infinity);
  const until = Math.min(timeParameter('start__lt', Infinity) - 1, timeParameter('start__lte', Infinity));
  return rows.filter(({ start }) => Date.parse(start) >= from && Date.parse(start) <= until);
}

const RELATIONS = ['documents', 'livestream', 'location', 'speakers', 'tracks', 'video'] as const;

/**
 * Returns the session with the fields that are listed in the query's `fields`, or with all fields. Replaces related
 * records with their ids, unless they are listed in the query's `expand`.
 */
function selectFields(c: Context<EventEnv>, session: SessionRecord): Record<string, unknown> {
  const expand = c.req.query('expand')?.split(',') ?? [];
  const record: Record<string, unknown> = { ...session };
  for (const name of RELATIONS.filter((name) => !expand.includes(name) && !expand.includes('~all'))) {
    const related = session[name];
    record[name] = Array.isArray(related) ? related.map(({ id }) => id) : (related?.id ?? null);
  }
  const fields = c.req.query('fields')?.split(',') ?? Object.keys(record);
  return Object.fromEntries(fields.map((name) => [name, record[name]]));
}

function setAttending(c: Context<EventEnv>, attending: boolean): SessionPlaces {
  const person = requirePerson(c);
  const session = findByIdOr404(sessionsOf(c.var.event), c.req.param('id'));
  const { id, capacity } = session;
  if (capacity && attending !== person.personal_agenda.includes(id)) {
    if (attending && session.remaining_places === 0)
      throwHttpError(400, { non_field_errors: ['This session is full.'] });
    session.remaining_places += attending ? -1 : 1;
  }
  person.personal_agenda = person.personal_agenda.filter((other) => other !== id).concat(attending ? id : []);
  return { id, capacity, remaining_places: session.remaining_places };
}

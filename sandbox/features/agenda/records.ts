import type { AgendaModuleSettings } from '@features/agenda/data/agenda.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { inlinePerson, personById, type SandboxPerson } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { documentsOf } from '../documents/records';
import { LOCATIONS } from '../maps/locations';
import { confirmedMeetings } from '../meetings/calendar';
import { largeProgramme } from './large-programme';
import { PROGRAMME, TRACKS } from './programme';
import { sessionMedia } from './session-media';

type SessionFields = Partial<SessionRecord> & Pick<SessionRecord, 'title' | 'start' | 'end'>;

export function newSession(event: SandboxEvent, id: number, fields: SessionFields): SessionRecord {
  const speaker = (offset: number) => inlinePerson(personById(event, 4 + ((id * 5 + offset) % 24)));
  return {
    id,
    agenda: MODULE_IDS.agenda,
    subtitle: '',
    description: `<p>${[fields.title, fields.subtitle].filter(Boolean).join('. ').replace('?.', '?')}. Everyone with a summit pass is welcome; please arrive a few minutes early.</p>`,
    hide_start_time: false,
    hide_end_time: false,
    capacity: null,
    remaining_places: 0,
    list_row_bk_colour: '',
    list_row_text_colour: '',
    tile_image: null,
    location: [],
    location_name: fields.location?.[0]?.location_name ?? '',
    tracks: [],
    speakers: [0, 7, 14].slice(0, 1 + (id % 3)).map(speaker),
    participant_groups: [],
    documents: [],
    cover_toggle: 'cover_image',
    cover_colour: '',
    cover_image: pictures(event).scene(id),
    image_url: pictures(event).scene(id),
    sponsor_banner_image: null,
    livestream: null,
    video: null,
    simulive_enabled: false,
    zoom_meeting: null,
    zoom_webinar: null,
    video_call: null,
    video_call_display: 'embedded',
    rondelo_room: null,
    chat_enabled: true,
    notes_enabled: true,
    qanda: null,
    livepoll: null,
    survey: null,
    ...fields,
  };
}

export function generateSessions(event: SandboxEvent, roomCount: number): SessionRecord[] {
  return largeProgramme(roomCount).map(({ day, from, to, ...fields }, index) =>
    newSession(event, index + 1, { ...fields, start: event.at(day, from), end: event.at(day, to) }),
  );
}

const DOCUMENTS_BY_SESSION: Record<number, number[]> = { 102: [2, 3], 203: [2], 204: [5, 6], 210: [4] };

function seedSessions(event: SandboxEvent): SessionRecord[] {
  return PROGRAMME.flatMap((slots, dayIndex) =>
    slots.map(([times, title, subtitle, rooms, themes, extras], index) => {
      const id = (dayIndex + 1) * 100 + index + 1;
      const [from = '', to = ''] = times.split('-');
      return newSession(event, id, {
        title,
        subtitle,
        start: event.at(dayIndex - 1, from),
        end: event.at(to < from ? dayIndex : dayIndex - 1, to),
        location: rooms.map((room) => LOCATIONS[room]),
        tracks: themes.map((theme) => TRACKS[theme]),
        tile_image: rooms.includes('hall') ? pictures(event).scene(id) : null,
        documents: documentsOf(event).filter((document) => DOCUMENTS_BY_SESSION[id]?.includes(document.id)),
        ...sessionMedia(event, id),
        ...extras,
      });
    }),
  );
}

export const sessionsOf = eventState((event) => (event.isLarge ? generateSessions(event, 20) : seedSessions(event)));

/** The settings that organisers choose. The endpoint adds the sessions' start times and filter options. */
export const agendaSettingsOf = eventState((): Omit<AgendaModuleSettings, 'utc_start_times' | 'filter_options'> => ({
  module: MODULE_IDS.agenda,
  filters_limit_results: false,
  calendar_view_enabled: true,
  default_view: 'list',
  group_sessions_by: 'location',
  expand_show_documents: true,
  expand_show_features: true,
  expand_show_location: true,
  expand_show_speakers: true,
  expand_show_subtitle: true,
  show_whats_next_prompt: true,
}));

function meetingsInSchedule(event: SandboxEvent, person: SandboxPerson): ScheduledItem[] {
  return confirmedMeetings(event, person.id).map(({ id, recurrence_parent_id, subject, start, end }) => ({
    type: 'meeting',
    meeting_id: id ?? recurrence_parent_id,
    title: subject ?? '',
    start,
    end,
  }));
}

export function asScheduledItem(session: SessionRecord): ScheduledItem {
  const { title, start, end, agenda } = session;
  return { type: 'session', title, start, end, session: { ...session, module_id: agenda } };
}

/** Returns the sessions and confirmed meetings in a person's schedule, sorted by start. */
export function scheduleOf(event: SandboxEvent, person: SandboxPerson): ScheduledItem[] {
  const sessions = sessionsOf(event)
    .filter(({ id }) => person.personal_agenda.includes(id))
    .map(asScheduledItem);
  return [...sessions, ...meetingsInSchedule(event, person)].sort((a, b) => Date.parse(a.start) - Date.parse(b.start));
}

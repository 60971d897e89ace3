import type { MeetingResponse } from '@features/meetings/data/meeting.model';
import type { Context } from 'hono';
import { tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { peopleOf } from '../../platform/people';
import { meetingConfigOf } from '../meeting-config/records';
import { occurrencesOf } from './calendar';
import { sendMeetingNotification } from './notifications';
import { MEETING_LOCATIONS, MEETING_TAGS, meetingsOf, newMeeting, type SandboxMeeting } from './records';
import { meetingList, toMeetingRecord } from './views';

type EventContext = Context<EventEnv>;

export function registerMeetingEndpoints({ api }: Routers): void {
  const view = (c: EventContext, meeting: SandboxMeeting) => toMeetingRecord(c.var.event, meeting, requirePerson(c).id);

  api.get('/mbookings/tags/', (c) => c.json(MEETING_TAGS));
  api.get('/mbookings/locations/', (c) => c.json(MEETING_LOCATIONS));

  api.get('/mbookings/meetings/', (c) => {
    const list = meetingList(
      c.var.event,
      requirePerson(c).id,
      c.req.query('status'),
      c.req.query('recurring') === 'true',
    );
    const { count, results } = tablePage(c, list);
    return c.json(
      results.map((meeting) => view(c, meeting)),
      200,
      { 'page-total': String(count) },
    );
  });

  api.post('/mbookings/meetings/', async (c) => {
    const { event } = c.var;
    const meeting = newMeeting({ owner: requirePerson(c).id, id: event.nextId(), ...(await readFields(c)) });
    meetingsOf(event).push(meeting);
    return c.json(view(c, meeting), 201);
  });

  api.get('/mbookings/meeting/:id/', (c) => c.json(view(c, findMeeting(c))));

  api.post('/mbookings/meeting/:id/join/', (c) => {
    const [id, origStart] = c.req.param('id').split('~');
    const meeting = origStart ? findOccurrence(c, id, origStart) : findMeeting(c);
    if (meeting.virtual_platform !== 'VBO') throwHttpError(400, 'This meeting has no video call.');
    return c.json({ video_call_link: `${c.var.platform.meetingOrigin}/outside/call/${id}/` });
  });

  api.post('/mbookings/meeting_invitees/:id/', async (c) =>
    c.json(replaceInvitees(c, findMeeting(c), await c.req.json())),
  );
  api.post('/mbookings/recurring/meeting_invitees/:id/', async (c) => {
    const { invited_users } = await readBody(c, { invited_users: 'string[]' });
    return c.json(replaceInvitees(c, await detachOccurrence(c), invited_users));
  });

  // The loop adds each endpoint twice. Without "recurring" in its path, the endpoint changes a meeting or a whole
  // series. With "recurring", it changes only the occurrence with the `orig_start` from the request's body.
  for (const [base, findTarget] of [
    ['/mbookings', findMeeting],
    ['/mbookings/recurring', detachOccurrence],
  ] as const) {
    api.patch(`${base}/meeting/:id/`, async (c) => {
      const meeting = requireOrganiser(c, await findTarget(c));
      const fields = await readFields(c);
      Object.assign(
        meeting,
        fields,
        meeting.recurrence_parent_id ? {} : { recurrence_pattern: fields.recurrence_pattern },
      );
      meeting.id ??= c.var.event.nextId();
      meeting.exceptions.clear();
      sendMeetingNotification(c.var.event, requirePerson(c), meeting.responses.keys(), 'meeting_updated');
      return c.json(view(c, meeting));
    });

    api.delete(`${base}/meeting/:id/`, async (c) => {
      const meeting = await findTarget(c);
      const meetings = meetingsOf(c.var.event);
      if (meeting.orig_start)
        meetings.find(({ id }) => id === meeting.recurrence_parent_id)?.exceptions.set(meeting.orig_start, null);
      else meetings.splice(meetings.indexOf(meeting), 1);
      sendMeetingNotification(c.var.event, requirePerson(c), meeting.responses.keys(), 'meeting_cancelled');
      return c.body(null, 204);
    });

    api.patch(`${base}/user_meetings/:id/`, async (c) => {
      const meeting = await findTarget(c);
      meeting.annotations.set(requirePerson(c).id, await readBody(c, { notes: 'string', tags: 'number[]' }));
      return c.json(view(c, meeting));
    });

    api.post(`${base}/user_meetings/:id/accept/`, async (c) =>
      c.json(respondToInvitation(c, await findTarget(c), 'ACCEPTED')),
    );
    api.post(`${base}/user_meetings/:id/reject/`, async (c) =>
      c.json(respondToInvitation(c, await findTarget(c), 'REJECTED')),
    );
  }

  api.get('/mbookings/user_meeting_report_dl/', (c) => {
    const rows = meetingList(c.var.event, requirePerson(c).id, c.req.query('status'), true).map((meeting) => {
      const { subject, start, end, invited_users, notes, tags } = view(c, meeting);
      const people = invited_users.map(({ first_name, last_name }) => `${first_name} ${last_name}`);
      return [subject, start, end, people.join(', '), notes, tags.map(({ text }) => text).join(', ')];
    });
    const lines = [['Subject', 'Start', 'End', 'People', 'Notes', 'Tags'], ...rows].map((cells) =>
      cells.map((cell) => `"${(cell ?? '').replaceAll('"', '""')}"`).join(','),
    );
    return c.body(lines.join('\r\n'), 200, { 'Content-Type': 'text/csv; charset=utf-8' });
  });
}

function requireParticipant(c: EventContext, meeting: SandboxMeeting | null | undefined): SandboxMeeting {
  return valueOr404(meeting?.responses.has(requirePerson(c).id) ? meeting : undefined);
}

function requireOrganiser(c: EventContext, meeting: SandboxMeeting): SandboxMeeting {
  return meeting.owner === requirePerson(c).id
    ? meeting
    : throwHttpError(403, 'Only the organiser may change a meeting.');
}

function findMeeting(c: EventContext): SandboxMeeting {
  const all = meetingsOf(c.var.event).flatMap((meeting) => [meeting, ...meeting.exceptions.values()]);
  return requireParticipant(
    c,
    all.find((meeting) => String(meeting?.id) === c.req.param('id')),
  );
}

const findSeries = (c: EventContext, seriesId: string | undefined) =>
  valueOr404(meetingsOf(c.var.event).find(({ id }) => String(id) === seriesId));

function findOccurrence(c: EventContext, seriesId: string | undefined, origStart: string): SandboxMeeting {
  return requireParticipant(
    c,
    occurrencesOf(findSeries(c, seriesId)).find(({ orig_start }) => orig_start === origStart),
  );
}

/**
 * Returns the occurrence with the `orig_start` from the request's body. Also stores it as an exception to its series,
 * so that changes to the occurrence don't affect the series.
 */
async function detachOccurrence(c: EventContext): Promise<SandboxMeeting> {
  const { orig_start } = await readBody(c, { orig_start: 'string' });
  const occurrence = findOccurrence(c, c.req.param('id'), orig_start);
  findSeries(c, c.req.param('id')).exceptions.set(orig_start, occurrence);
  return occurrence;
}

async function readFields(c: EventContext) {
  const fields = await readBody(c, {
    start: 'string',
    end: 'string',
    subject: 'string?',
    invite_message: 'string',
    location_id: 'number?',
    suggested_meeting_place: 'string?',
    virtual: 'boolean',
    virtual_platform: 'string?',
    company_id: 'number?',
    rondelo_room_id: 'number?',
    recurrence_pattern: 'string?',
    last_spawn_date: 'string?',
  });
  const minutes = (Date.parse(fields.end) - Date.parse(fields.start)) / 60_000;
  const { max_length } = meetingConfigOf(c.var.event);
  if (!(minutes > 0)) throwHttpError(400, { end: ['The end must follow the start.'] });
  if (max_length && minutes > max_length) throwHttpError(400, { end: ['The meeting is too long.'] });
  if ((fields.subject?.length ?? 0) > 128) throwHttpError(400, { subject: ['At most 128 characters.'] });
  if (fields.invite_message.length > 256) throwHttpError(400, { invite_message: ['At most 256 characters.'] });
  return {
    ...fields,
    location_id: fields.location_id ?? null,
    suggested_meeting_place: fields.suggested_meeting_place ?? null,
    virtual_platform: (['VBO', 'SS'] as const).find((platform) => platform === fields.virtual_platform) ?? null,
  };
}

/** Replaces the invitees. People who remain invited keep their response. */
function replaceInvitees(c: EventContext, meeting: SandboxMeeting, ids: unknown) {
  const { event } = c.var;
  const { owner, responses } = requireOrganiser(c, meeting);
  if (!Array.isArray(ids) || ids.some((id) => typeof id !== 'string'))
    throwHttpError(400, 'Expected a list of ids as texts.');
  const people = (ids as string[]).map((id) => findByIdOr404(peopleOf(event), id));
  if (people.some((person) => !person.meeting_booking_allowed)) throwHttpError(400, 'This person cannot be invited.');

  const invited = people.map(({ id }) => id);
  meeting.responses = new Map([owner, ...invited].map((id) => [id, responses.get(id) ?? 'RECEIVED']));
  sendMeetingNotification(
    event,
    requirePerson(c),
    invited.filter((id) => !responses.has(id)),
    'invite_sent',
  );
  return {};
}

function respondToInvitation(c: EventContext, meeting: SandboxMeeting, response: MeetingResponse) {
  const person = requirePerson(c);
  for (const eachMeeting of [meeting, ...meeting.exceptions.values()]) {
    if (eachMeeting?.responses.has(person.id)) eachMeeting.responses.set(person.id, response);
  }
  sendMeetingNotification(
    c.var.event,
    person,
    [meeting.owner],
    response === 'ACCEPTED' ? 'invite_accepted' : 'invite_declined',
  );
  return {};
}

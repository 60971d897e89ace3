import { newMeeting } from '@testing/meetings';
import { setTimeZone } from '@testing/time-zone';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { MeetingRecord } from '../data/meeting.model';
import { fieldValuesOf, createMeetingBody, type MeetingFieldValues } from './meeting-field-values';

const stored = (fields: Partial<MeetingRecord> = {}) =>
  newMeeting({ start: '2026-06-10T12:00:00Z', end: '2026-06-10T12:30:00Z', ...fields });

function send(changes: Partial<MeetingFieldValues>, amended?: MeetingRecord, inviteeCount = 1) {
  const base = amended
    ? fieldValuesOf(amended)
    : { ...fieldValuesOf(), date: '2026-06-10', time: { start: '14:00', end: '14:30' } };
  const result = createMeetingBody({ ...base, ...changes }, { amended, inviteeCount });
  return 'errorKey' in result ? result.errorKey : result.payload;
}

beforeEach(async () => {
  vi.setSystemTime('2026-01-05T09:00:00Z');
  await setTimeZone('Europe/Berlin');
});

afterEach(async () => {
  vi.useRealTimers();
  await setTimeZone();
});

describe('the booked time equals the selected local time', () => {
  // prettier-ignore
  it.each([
    ['Europe/Berlin', '2026-06-10', '09:00', '09:30', '06-10T07:00', '06-10T07:30'],
    ['Europe/London', '2026-03-29', '09:00', '09:30', '03-29T08:00', '03-29T08:30'],
    ['Europe/London', '2026-10-25', '09:00', '09:30', '10-25T09:00', '10-25T09:30'],
    ['America/Los_Angeles', '2026-06-10', '23:50', '23:59', '06-11T06:50', '06-11T06:59'],
    ['Asia/Kathmandu', '2026-06-10', '00:10', '00:40', '06-09T18:25', '06-09T18:55'],
    ['Europe/Berlin', '2026-06-10', '23:30', '00:30', '06-10T21:30', '06-10T22:30'],
  ])('in %s on %s from %s to %s', async (zone, date, start, end, ...instants) => {
    await setTimeZone(zone);
    const [from = '', to = ''] = instants.map((instant) => `2026-${instant}:00.000Z`);
    expect(send({ date, time: { start, end } })).toMatchObject({ start: from, end: to });
    expect(fieldValuesOf(stored({ start: from, end: to }))).toMatchObject({ date, time: { start, end } });
  });

  it('keeps an unchanged time in the hour that occurs twice', () => {
    const times = { start: '2026-10-25T01:10:00.000Z', end: '2026-10-25T01:40:00.000Z' };
    expect(send({ subject: 'Night shift' }, stored(times))).toMatchObject(times);
  });
});

it.each<[Partial<MeetingFieldValues>, string]>([
  [{ time: null }, 'MEETING_ERROR_NO_TIME'],
  [{ date: '' }, 'MEETING_ERROR_NO_TIME'],
  [{ date: '202606-01-10' }, 'MEETING_ERROR_NO_TIME'],
  [{ date: '2026-03-29', time: { start: '02:30', end: '03:00' } }, 'MEETING_ERROR_NO_TIME'],
  [{ subject: 'x'.repeat(129) }, 'MEETING_ERROR_MAX_SUBJECT'],
  [{ invite_message: 'x'.repeat(257) }, 'MEETING_ERROR_MAX_MESSAGE'],
  [{ virtual_meeting_place: null }, 'MEETING_ERROR_NO_LOCATION'],
  [{ meeting_type: 'virtual_only', virtual_meeting_place: null, location_id: 2 }, 'MEETING_ERROR_NO_LOCATION'],
])('does not send invalid values: %j', (changes, errorKey) => {
  expect(send(changes)).toBe(errorKey);
  expect(send(changes, undefined, 0)).toBe('MEETING_ERROR_NO_PERSON');
  expect(send(changes, stored(), 0)).toBe('MEETING_ERROR_NO_PERSON_UPDATE');
});

it('rejects a time in the past, unless an existing meeting keeps its date', () => {
  vi.setSystemTime('2026-06-10T12:29:00Z');
  expect(send({ time: { start: '14:00', end: '14:30' } })).toMatchObject({ start: '2026-06-10T12:00:00.000Z' });
  vi.setSystemTime('2026-06-10T12:30:00Z');
  expect(send({ time: { start: '14:00', end: '14:30' } })).toBe('MEETING_ERROR_NO_TIME');
  expect(send({ time: { start: '13:50', end: '14:30' } }, stored())).toMatchObject({
    start: '2026-06-10T11:50:00.000Z',
  });
  const tomorrow = stored({ start: '2026-06-11T12:00:00Z', end: '2026-06-11T12:30:00Z' });
  expect(send({ date: '2026-06-10' }, tomorrow)).toBe('MEETING_ERROR_NO_TIME');
});

it('sends only the place that fits the selected meeting type', () => {
  const places = { location_id: 2, suggested_meeting_place: 'Quay', virtual_meeting_place: 3 };
  expect(send(places)).toMatchObject({
    virtual: false,
    location_id: 2,
    suggested_meeting_place: 'Quay',
    rondelo_room_id: null,
    virtual_platform: null,
  });
  expect(send({ ...places, meeting_type: 'virtual_only' })).toMatchObject({
    virtual: true,
    location_id: null,
    suggested_meeting_place: null,
    rondelo_room_id: 3,
    virtual_platform: 'SS',
  });
  expect(send({ meeting_type: 'virtual_only' })).toMatchObject({ rondelo_room_id: null, virtual_platform: 'VBO' });
  expect(send({ invite_message: 'x'.repeat(256) })).toMatchObject({ location_id: undefined, subject: undefined });
});

it('clears the fields that the user has emptied, and keeps the unchanged ones', () => {
  const meeting = stored({ location_id: 2, subject: 'Pilot' });
  expect(send({}, meeting)).toMatchObject({ location_id: 2, subject: 'Pilot' });
  expect(send({ location_id: null, subject: '' }, meeting)).toMatchObject({ location_id: null, subject: '' });
  expect(send({}, stored({ rondelo_room: { id: 9, name: 'Closed' } }))).toMatchObject({
    rondelo_room_id: 9,
    virtual_platform: 'SS',
  });
});

describe('recurrence', () => {
  // Patterns are sent in UTC. The test moves the series to Monday 9 March at 00:30 in Berlin, which is still Sunday the
  // 8th in UTC.
  it.each([
    ['* * *', '* * *'],
    ['* * 1-5', '* * 0-4'],
    ['* * 3', '* * 0'],
    ['15 * *', '8 * *'],
    ['15 6 *', '8 3 *'],
    ['every so often', undefined],
  ])('of a series with "%s" is adapted to its new start', (recurrence_pattern, sent) => {
    const series = stored({ is_recurring: true, recurrence_pattern, last_spawn_date: '2026-07-01' });
    expect(send({ date: '2026-03-09', time: { start: '00:30', end: '01:00' } }, series)).toMatchObject({
      recurrence_pattern: sent,
      is_recurring: !!sent,
      last_spawn_date: sent && '2026-07-01',
    });
  });

  it.each([
    ['Australia/Sydney', '08:20', '* * 0-4'],
    ['Europe/London', '08:20', '* * 1-5'],
    ['America/Los_Angeles', '18:20', '* * 2-6'],
  ])('on every weekday is converted to UTC days: in %s at %s', async (zone, start, recurrence_pattern) => {
    await setTimeZone(zone);
    const values = { date: '2026-06-15', time: { start, end: '23:00' }, recurrence_pattern: '* * 1-5' };
    expect(send(values)).toMatchObject({ recurrence_pattern });
  });

  it('keeps its days if the user changes only the subject in another time zone', () => {
    const series = stored({
      start: '2026-06-14T22:20:00Z',
      end: '2026-06-14T22:50:00Z',
      is_recurring: true,
      recurrence_pattern: '* * 0-4',
    });
    expect(send({ subject: 'New' }, series)).toMatchObject({ recurrence_pattern: '* * 0-4' });
  });

  it('loses its end date if the user clears that field', () => {
    const series = stored({ is_recurring: true, recurrence_pattern: '* * *', last_spawn_date: '2026-07-01' });
    expect(send({ last_spawn_date: '' }, series)).toMatchObject({ recurrence_pattern: '* * *', last_spawn_date: null });
  });

  it('is not sent for an occurrence', () => {
    const occurrence = stored({ recurrence_parent_id: 3, recurrence_pattern: '* * *', last_spawn_date: '2026-07-01' });
    expect(send({}, occurrence)).toMatchObject({ recurrence_pattern: undefined, last_spawn_date: undefined });
  });
});

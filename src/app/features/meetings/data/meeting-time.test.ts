import { setTimeZone } from '@testing/time-zone';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { bookingHoursOn, prepareTimeSegmentsToSave } from './meeting-time';

beforeEach(() => setTimeZone('Europe/London'));

afterEach(() => setTimeZone());

describe('local times', () => {
  // prettier-ignore
  it.each([
    // zone, date, the instant of 09:00 local time, the instants of the day's start and end
    ['Europe/Berlin', '2026-06-10', '06-10T07:00', '06-09T22:00', '06-10T22:00'],
    ['Europe/London', '2026-03-29', '03-29T08:00', '03-29T00:00', '03-29T23:00'],
    ['Europe/London', '2026-10-25', '10-25T09:00', '10-24T23:00', '10-26T00:00'],
    ['America/Santiago', '2026-09-06', '09-06T12:00', '09-06T04:00', '09-07T03:00'],
    ['Asia/Kathmandu', '2026-06-10', '06-10T03:15', '06-09T18:15', '06-10T18:15'],
    ['Pacific/Auckland', '2026-06-10', '06-09T21:00', '06-09T12:00', '06-10T12:00'],
  ])('in %s on %s are converted to instants', async (zone, date, ...times) => {
    await setTimeZone(zone);
    const { availability, from, to } = prepareTimeSegmentsToSave(date, [{ start: '09:00', end: '09:30', free: false }]);
    expect([availability[0]?.start, from, to]).toEqual(times.map((time) => `2026-${time}:00.000Z`));
  });

  it.each([
    ['Europe/London', '2026-01-10', '09:00-17:00', '09:00-17:00'],
    ['Europe/London', '2026-06-10', '09:00-17:00', '10:00-18:00'],
    ['Europe/London', '2026-03-29', '00:00-23:59', '00:00-23:59'],
    ['Asia/Tokyo', '2026-06-10', '07:00-17:00', '16:00-02:00'],
    // The clocks go forward the following night.
    ['Australia/Sydney', '2026-10-03', '22:00-07:00', '08:00-17:00'],
  ])('in %s on %s for the hours %s UTC are %s', async (zone, date, utc, local) => {
    await setTimeZone(zone);
    const { start, end } = bookingHoursOn(date, { meeting_start: utc.slice(0, 5), meeting_end: utc.slice(6) });
    expect(`${start}-${end}`).toBe(local);
  });
});

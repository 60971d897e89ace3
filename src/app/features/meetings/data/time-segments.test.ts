import { setTimeZone } from '@testing/time-zone';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { generateDaySegments, ownDaySegments, unavailableRanges } from './time-segments';

beforeEach(() => setTimeZone('Europe/London'));

afterEach(() => setTimeZone());

it.each([
  ['2026-06-10', '09:00', '17:30', 51, '09:00 - 09:10', '17:20 - 17:30'],
  ['2026-06-10', '09:00', '17:35', 52, '09:00 - 09:10', '17:30 - 17:35'],
  ['2026-06-10', '09:05', '12:00', 17, '09:10 - 09:20', '11:50 - 12:00'],
  ['2026-06-10', '14:30', '23:29', 54, '14:30 - 14:40', '23:20 - 23:30'],
  ['2026-06-10', '02:00', '01:59', 144, '00:00 - 00:10', '23:50 - 23:59'],
  ['2026-06-10', '16:00', '02:00', 60, '00:00 - 00:10', '23:50 - 23:59'],
  ['2026-03-29', '00:00', '23:59', 138, '00:00 - 00:10', '23:50 - 23:59'],
])('%s from %s to %s has %i segments', (date, start, end, count, first, last) => {
  const labels = generateDaySegments(date, { start, end }).map(({ label }) => label);
  expect([labels.length, labels[0], labels.at(-1)]).toEqual([count, first, last]);
});

it('converts slots in any order to segments, and the segments to unavailable ranges', () => {
  const slot = (from: string, to: string, free: boolean, meeting_id?: number) => ({
    start: `2026-06-10T${from}+01:00`,
    end: `2026-06-10T${to}+01:00`,
    free,
    meeting_id,
  });
  const segments = ownDaySegments('2026-06-10', { start: '09:00', end: '10:10' }, [
    slot('09:50', '10:00', false),
    slot('10:05', '10:05', true),
    slot('09:30', '09:40', true, 7),
    slot('09:40', '09:50', true),
    slot('09:10', '09:29', false),
  ]);
  expect(segments.map(({ state }) => state).join(' ')).toBe(
    'selected not-selected not-selected busy selected not-selected not-selected',
  );
  expect(unavailableRanges(segments)).toEqual([
    { start: '09:10', end: '09:30', free: false },
    { start: '09:50', end: '10:10', free: false },
  ]);
});

import { newMeeting } from '@testing/meetings';
import { expect, it } from 'vitest';
import { meetingClock } from './meeting-clock';
import { convertRecurrenceToString } from './recurrence';

it.each([
  ['08:55:00', 'upcoming', undefined],
  ['08:55:01', 'upcoming', '04:59'],
  ['09:00:00', 'in-progress', '120:07'],
  ['11:00:08', 'ended', undefined],
])('at %s a meeting from 09:00 is %s, counting %s', (time, status, countdown) => {
  expect(meetingClock(newMeeting({ end: '2026-06-10T11:00:07Z' }), Date.parse(`2026-06-10T${time}Z`))).toEqual({
    status,
    countdown,
  });
});

it.each([
  ['* * *', 'MEETINGS_RECURS_DAILY'],
  ['* * 1-5', 'MEETINGS_RECURS_WEEKDAILY'],
  ['* * 3', 'MEETINGS_RECURS_WEEKLY'],
  ['15 * *', 'MEETINGS_RECURS_MONTHLY'],
  ['15 3 *', 'MEETINGS_RECURS_ANNUALLY'],
  [undefined, 'UNKNOWN'],
])('the pattern %s reads %s', (pattern, key) => {
  expect(convertRecurrenceToString(pattern)).toBe(key);
});

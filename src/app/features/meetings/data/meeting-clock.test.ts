import { newMeeting } from '@testing/meetings';
import { expect, it } from 'vitest';
import { meetingClock } from './meeting-clock';

it.each([
  ['08:55:00', 'upcoming', undefined],
  ['08:55:01', 'upcoming', '04:59'],
  ['09:00:00', 'in-progress', '120:07'],
  ['11:00:08', 'ended', undefined],
])('at %s, a meeting from 09:00 to 11:00:07 is %s, with the countdown %s', (time, status, countdown) => {
  expect(meetingClock(newMeeting({ end: '2026-06-10T11:00:07Z' }), Date.parse(`2026-06-10T${time}Z`))).toEqual({
    status,
    countdown,
  });
});

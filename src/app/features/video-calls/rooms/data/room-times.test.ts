import { afterEach, expect, test, vi } from 'vitest';
import { roomTimes } from './room-times';

const start = '2026-06-09T09:05:00';
const end = '2026-06-10T17:30:00';
const from = '09 June @ 09:05 AM';
const until = '10 June @ 05:30 PM';

test.each([
  [{}, true, true, { label: 'RONDELO_ROOM_WHOLE_EVENT', times: '' }],
  [{ start, end }, true, true, { times: `${from} - ${until}` }],
  [{ start, end }, true, false, { label: 'RONDELO_ROOM_STARTS_AT', times: from }],
  [{ start, end }, false, true, { label: 'RONDELO_ROOM_ENDS_AT', times: until }],
  [{ start }, true, true, { times: from }],
  [{ start }, false, true, { times: '' }],
  [{ start, end }, false, false, { times: '' }],
])('%o, with the start visible: %s, and the end visible: %s', (times, display_start, display_end, expected) => {
  expect(roomTimes({ ...times, display_start, display_end })).toEqual(expected);
});

afterEach(() => vi.restoreAllMocks());

test.each([
  ['en-GB', from],
  ['de', '9. Juni um 09:05'],
  ['fr', '9 juin à 09:05'],
  ['ja', '6月9日 9:05'],
])('formats the start in the language %s as %s', (language, times) => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(language);
  expect(roomTimes({ start, display_start: true, display_end: true }).times).toBe(times);
});

import { expect, it } from 'vitest';
import { convertRecurrenceToString } from './recurrence';

it.each([
  ['* * *', 'MEETINGS_RECURS_DAILY'],
  ['* * 1-5', 'MEETINGS_RECURS_WEEKDAILY'],
  ['* * 3', 'MEETINGS_RECURS_WEEKLY'],
  ['15 * *', 'MEETINGS_RECURS_MONTHLY'],
  ['15 3 *', 'MEETINGS_RECURS_ANNUALLY'],
  [undefined, 'UNKNOWN'],
])('describes the pattern %s as %s', (pattern, key) => {
  expect(convertRecurrenceToString(pattern)).toBe(key);
});

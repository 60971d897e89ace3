import { expect, it } from 'vitest';
import { timeLeft } from './countdown';

const NOW = Date.parse('2026-06-10T10:00:00Z');

it.each([
  ['2027-06-11T12:03:04Z', { days: 366, hours: 2, minutes: 3, seconds: 4 }],
  [String(NOW + 119_500), { days: 0, hours: 0, minutes: 2, seconds: 0 }],
  [String(NOW + 1), { days: 0, hours: 0, minutes: 0, seconds: 1 }],
  [String(NOW), undefined],
  ['soon', undefined],
])('the time left until "%s" is %j', (target, left) => {
  expect(timeLeft(target, NOW)).toEqual(left);
});

import { expect, test } from 'vitest';
import { attemptsLeft, formatCompletionDate, splitPodium } from './challenge-rules';

test.each([
  [3, 1, 2],
  [3, 4, 0],
  [0, 9, Infinity],
  [undefined, 9, Infinity],
])('with a limit of %s and %i attempts, %d are left', (attempts_limit, attempts, remaining) => {
  expect(attemptsLeft({ attempts_limit }, attempts)).toBe(remaining);
});

test('tied players who do not fit on the podium come first in the list', () => {
  const entries = [1, 2, 2, 2, 5].map((position) => ({ position }));
  expect(splitPodium(entries)).toEqual({ winners: entries.slice(0, 3), list: entries.slice(3) });
});

test.each([
  ['2024-03-05T14:07:00', '05 March 2024, 02:07 PM'],
  ['2024-12-30T00:05:00', '30 December 2024, 12:05 AM'],
])('formats a completion at %s as %s', (instant, text) => {
  expect(formatCompletionDate(instant)).toBe(text);
});

import { appendDimensions } from '@core/content/images/image-dimensions';
import { expect, test, vi } from 'vitest';
import { attemptsLeft, formatCompletionDate, splitPodium } from './challenge-rules';
import { outcomeOf, pointsScored, resultFromState } from './code-submission';

test.each([
  [200, null, 'correct'],
  [422, { last_attempt: false, attempts_used: 2 }, 'incorrect'],
  [422, null, 'incorrect'],
  [422, { last_attempt: true }, 'attemptLimit'],
  [401, {}, 'unauthorised'],
  [403, { last_attempt: true }, 'error'],
  [0, null, 'error'],
])('status %i with %j is %s', (status, error, outcome) => {
  expect(outcomeOf({ status, body: null, error })).toBe(outcome);
});

test.each([
  [{ points_scored: 40 }, 40],
  [[10, 20, 5].map((points_scored) => ({ points_scored })), 35],
  [[], 0],
])('the answer %j is worth %i points', (body, points) => {
  expect(pointsScored({ status: 200, body, error: null })).toBe(points);
});

test.each([undefined, '{"status":', 'null', '{}'])('%s in the navigation state is no result', (response) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(resultFromState({ response })).toBeUndefined();
});

test.each([
  [3, 1, 2],
  [3, 4, 0],
  [0, 9, Infinity],
  [undefined, 9, Infinity],
])('a limit of %s after %i attempts leaves %d', (attempts_limit, attempts, left) => {
  expect(attemptsLeft({ attempts_limit }, attempts)).toBe(left);
});

test('tied players who do not fit on the podium head the rows', () => {
  const entries = [1, 2, 2, 2, 5].map((position) => ({ position }));
  expect(splitPodium(entries)).toEqual({ winners: entries.slice(0, 3), list: entries.slice(3) });
});

test.each([
  ['2024-03-05T14:07:00', '05 March 2024, 02:07 PM'],
  ['2024-12-30T00:05:00', '30 December 2024, 12:05 AM'],
])('a completion at %s reads %s', (instant, text) => {
  expect(formatCompletionDate(instant)).toBe(text);
});

test.each([
  ['https://cdn.example/a.png', 'https://cdn.example/a.png?d=160x64'],
  ['https://cdn.example/a.png?sig=1#top', 'https://cdn.example/a.png?sig=1&d=160x64#top'],
])('the picture %s is asked for as %s', (url, sized) => {
  expect(appendDimensions(url, 160, 64)).toBe(sized);
});

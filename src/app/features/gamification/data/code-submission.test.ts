import { expect, test, vi } from 'vitest';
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
])('the response %j is worth %i points', (body, points) => {
  expect(pointsScored({ status: 200, body, error: null })).toBe(points);
});

test.each([undefined, '{"status":', 'null', '{}'])('%s in the navigation state is no result', (response) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(resultFromState({ response })).toBeUndefined();
});

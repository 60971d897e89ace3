import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { authRetryInterceptor } from './retry.interceptors';

const LOGIN = '/v2/apps/demo/auth/login/';
const MINUTE = 60_000;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function logIn() {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([authRetryInterceptor])), provideHttpClientTesting()],
  });
  const backend = TestBed.inject(HttpTestingController);
  const outcomes: unknown[] = [];
  TestBed.inject(HttpClient)
    .post(LOGIN, {})
    .subscribe({ next: (answer) => outcomes.push(answer), error: ({ status }) => outcomes.push(status) });
  const sent = backend.match(LOGIN);
  const wait = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds);
    sent.push(...backend.match(LOGIN));
  };
  return { sent, outcomes, wait };
}

it('repeats a silent login beside the first, after growing pauses, until an answer comes', () => {
  const { sent, outcomes, wait } = logIn();
  const counts = [MINUTE - 1, 1, 2 * MINUTE - 1, 1, 3 * MINUTE].map((pause) => {
    wait(pause);
    return sent.length;
  });
  expect(counts).toEqual([1, 2, 2, 3, 3]);
  sent[1]?.flush('second');
  wait(60 * MINUTE);
  expect([outcomes, sent.length]).toEqual([['second'], 3]);
});

it.each([
  { name: 'a late first answer', first: 200, outcome: ['in'] },
  { name: 'a late refusal', first: 400, outcome: [400] },
  { name: 'a failure, while the second is still on its way', first: 502, outcome: [] },
])('takes $name', ({ first, outcome }) => {
  const { sent, outcomes, wait } = logIn();
  wait(MINUTE);
  // The server fails at each of the first one's repeats, too.
  for (let tries = 0; tries < 6 && !outcomes.length; tries++) {
    const request = sent.filter((_, index) => index !== 1).at(-1);
    request?.flush('in', { status: first, statusText: 'Late' });
    wait(15_000);
  }
  expect(outcomes).toEqual(outcome);
  if (outcome.length > 0) return;
  sent[1]?.flush('second');
  expect(outcomes).toEqual(['second']);
});

import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hedgingInterceptor } from './hedging.interceptor';
import { authRetryInterceptor } from './retry.interceptors';

const LOGIN = '/v2/apps/demo/auth/login/';
const MINUTE = 60_000;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function logIn() {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([authRetryInterceptor, hedgingInterceptor])),
      provideHttpClientTesting(),
    ],
  });
  const backend = TestBed.inject(HttpTestingController);
  const outcomes: unknown[] = [];
  TestBed.inject(HttpClient)
    .post(LOGIN, {})
    .subscribe({ next: (response) => outcomes.push(response), error: ({ status }) => outcomes.push(status) });
  const sent = backend.match(LOGIN);
  const wait = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds);
    sent.push(...backend.match(LOGIN));
  };
  return { sent, outcomes, wait };
}

it('a login request is resent with exponential backoff until a response comes', () => {
  const { sent, outcomes, wait } = logIn();
  const counts = [MINUTE / 2, MINUTE / 2, MINUTE / 2, 2 * MINUTE].map((delay) => {
    wait(delay);
    return sent.length;
  });
  expect(counts).toEqual([1, 2, 2, 3]);
  sent[2]?.flush('third');
  wait(60 * MINUTE);
  expect([outcomes, sent.length]).toEqual([['third'], 3]);
});

it.each([
  { name: 'succeeds on a late response to its first request', first: 200, outcome: ['in'] },
  { name: 'fails on a late 4xx response', first: 400, outcome: [400] },
  { name: 'waits for its second request if the first fails', first: 502, outcome: [] },
])('a login $name', ({ first, outcome }) => {
  const { sent, outcomes, wait } = logIn();
  wait(MINUTE);
  sent[0]?.flush('in', { status: first, statusText: 'Late' });
  expect(outcomes).toEqual(outcome);
  if (outcome.length > 0) return;
  sent[1]?.flush('second');
  expect(outcomes).toEqual(['second']);
});

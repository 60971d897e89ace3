import { HttpClient, HttpErrorResponse, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { NOT_REPEATABLE, hedgingInterceptor, REPEATABLE } from './hedging.interceptor';
import { ReadRetryService } from './read-retry.service';

const URL = '/notes/';

function setUp() {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([hedgingInterceptor])), provideHttpClientTesting()],
  });
  const sent: TestRequest[] = [];
  const outcomes: unknown[] = [];
  const backend = TestBed.inject(HttpTestingController);
  const http = TestBed.inject(HttpClient);
  const send = (response$ = http.get(URL)) =>
    response$.pipe(takeUntilDestroyed(TestBed.inject(DestroyRef))).subscribe({
      next: (response) => outcomes.push(response),
      error: ({ status }: HttpErrorResponse) => outcomes.push(status),
    });
  const pass = (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      sent.push(...backend.match(URL));
      vi.advanceTimersByTime(1000);
    }
    sent.push(...backend.match(URL));
  };
  return { http, send, pass, sent, outcomes };
}

describe('hedgingInterceptor', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(Math, 'random').mockReturnValue(0);
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  // Each response: [seconds until it arrives, index of its request, status]. Status 0 is a lost connection.
  it.each<[string, [number, number, number][], unknown, number]>([
    ['takes a late response to the first request', [[45, 0, 200]], 'first', 2],
    ['takes the second request’s response if it comes first', [[25, 1, 200]], 'second', 2],
    [
      'waits for the second request if the first has failed',
      [
        [30, 0, 0],
        [45, 1, 200],
      ],
      'second',
      2,
    ],
    [
      'waits for the first request if the second has failed',
      [
        [30, 1, 503],
        [45, 0, 200],
      ],
      'first',
      2,
    ],
    ['sends a third request if two get no response', [[90, 2, 200]], 'third', 3],
    [
      'fails once both requests have failed',
      [
        [30, 0, 0],
        [45, 1, 500],
      ],
      500,
      2,
    ],
    ['fails on the first 4xx response', [[25, 1, 404]], 404, 2],
    ['sends no second request if the first fails early', [[5, 0, 500]], 500, 1],
  ])('%s', (_, responses, outcome, requests) => {
    const { send, pass, sent, outcomes } = setUp();
    send();
    let now = 0;
    for (const [time, index, status] of responses) {
      expect(outcomes).toEqual([]);
      pass(time - now);
      now = time;
      const body = ['first', 'second', 'third'][index] ?? '';
      if (status) sent[index]?.flush(body, { status, statusText: 'Response' });
      else sent[index]?.error(new ProgressEvent('error'));
    }
    pass(200);
    expect([outcomes, sent.length]).toEqual([[outcome], requests]);
  });

  it('keeps two requests in flight at most, and never cancels the first', () => {
    const { send, pass, sent } = setUp();
    const subscription = send();
    pass(150);
    expect(sent.map(({ cancelled }) => cancelled)).toEqual([false, true, true, false]);
    subscription.unsubscribe();
    expect(sent.every(({ cancelled }) => cancelled)).toBe(true);
  });

  it('waits longer before a second request if the last response was slow', () => {
    const { send, pass, sent } = setUp();
    send();
    pass(45);
    sent[0]?.flush('late');
    send();
    pass(44);
    expect(sent).toHaveLength(3);
  });

  it('sends another request immediately on "Try again", unless the last one is only seconds old', () => {
    const { send, pass, sent } = setUp();
    send();
    pass(3);
    TestBed.inject(ReadRetryService).tryAgain();
    pass(5);
    expect(sent).toHaveLength(1);
    TestBed.inject(ReadRetryService).tryAgain();
    pass(1);
    expect(sent).toHaveLength(2);
  });

  it('sends a GET only once if it is marked as not repeatable, and a POST unless it is marked as repeatable', () => {
    const { http, send, pass, sent } = setUp();
    send(http.get(URL, { context: NOT_REPEATABLE }));
    send(http.post(URL, {}));
    pass(100);
    expect(sent).toHaveLength(2);
    send(http.post(URL, {}, { context: REPEATABLE }));
    pass(30);
    expect(sent).toHaveLength(4);
  });
});

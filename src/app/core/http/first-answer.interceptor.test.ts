import { HttpClient, HttpErrorResponse, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { FailedReads } from '../loading/failed-reads.service';
import { DOES_SOMETHING, firstAnswerInterceptor, JUST_ASKS } from './first-answer.interceptor';

const URL = '/notes/';

function setUp() {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([firstAnswerInterceptor])), provideHttpClientTesting()],
  });
  const sent: TestRequest[] = [];
  const outcomes: unknown[] = [];
  const backend = TestBed.inject(HttpTestingController);
  const http = TestBed.inject(HttpClient);
  const follow = (answer$ = http.get(URL)) =>
    answer$.pipe(takeUntilDestroyed(TestBed.inject(DestroyRef))).subscribe({
      next: (answer) => outcomes.push(answer),
      error: ({ status }: HttpErrorResponse) => outcomes.push(status),
    });
  const pass = (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      sent.push(...backend.match(URL));
      vi.advanceTimersByTime(1000);
    }
    sent.push(...backend.match(URL));
  };
  return { http, follow, pass, sent, outcomes };
}

describe('the first answer', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(Math, 'random').mockReturnValue(0);
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  // Each answer: after how many seconds, to which request, and its status. 0 is a lost connection.
  it.each<[string, [number, number, number][], unknown, number]>([
    ['comes late', [[45, 0, 200]], 'first', 2],
    ['comes to the second request', [[25, 1, 200]], 'second', 2],
    [
      'counts after the first request was lost',
      [
        [30, 0, 0],
        [45, 1, 200],
      ],
      'second',
      2,
    ],
    [
      'counts after the second request was lost',
      [
        [30, 1, 503],
        [45, 0, 200],
      ],
      'first',
      2,
    ],
    ['comes to a later request on a dead connection', [[90, 2, 200]], 'third', 3],
    [
      'never comes, as both requests are lost',
      [
        [30, 0, 0],
        [45, 1, 500],
      ],
      500,
      2,
    ],
    ['is a refusal', [[25, 1, 404]], 404, 2],
    ['is an early failure', [[5, 0, 500]], 500, 1],
  ])('%s', (_, answers, outcome, requests) => {
    const { follow, pass, sent, outcomes } = setUp();
    follow();
    let now = 0;
    for (const [time, place, status] of answers) {
      expect(outcomes).toEqual([]);
      pass(time - now);
      now = time;
      const body = ['first', 'second', 'third'][place] ?? '';
      if (status) sent[place]?.flush(body, { status, statusText: 'Answer' });
      else sent[place]?.error(new ProgressEvent('error'));
    }
    pass(200);
    expect([outcomes, sent.length]).toEqual([[outcome], requests]);
  });

  it('is waited for by two requests at most, and the first of them stays', () => {
    const { follow, pass, sent } = setUp();
    const reader = follow();
    pass(150);
    expect(sent.map(({ cancelled }) => cancelled)).toEqual([false, true, true, false]);
    reader.unsubscribe();
    expect(sent.every(({ cancelled }) => cancelled)).toBe(true);
  });

  it('is given longer by a phone whose last answer was slow', () => {
    const { follow, pass, sent } = setUp();
    follow();
    pass(45);
    sent[0]?.flush('late');
    follow();
    pass(44);
    expect(sent).toHaveLength(3);
  });

  it('is asked for again at once by "Try again", but not just after the request', () => {
    const { follow, pass, sent } = setUp();
    follow();
    pass(3);
    TestBed.inject(FailedReads).tryAgain();
    pass(5);
    expect(sent).toHaveLength(1);
    TestBed.inject(FailedReads).tryAgain();
    pass(1);
    expect(sent).toHaveLength(2);
  });

  it('is asked for once where the request does something, and again where a POST does not', () => {
    const { http, follow, pass, sent } = setUp();
    follow(http.get(URL, { context: DOES_SOMETHING }));
    follow(http.post(URL, {}));
    pass(100);
    expect(sent).toHaveLength(2);
    follow(http.post(URL, {}, { context: JUST_ASKS }));
    pass(30);
    expect(sent).toHaveLength(4);
  });
});

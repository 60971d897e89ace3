import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { setUpStore } from '@testing/store-test-bed';
import { defer, map, NEVER, switchMap, throwError, timer, type Observable } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AuthenticationActions } from '../authentication/authentication.actions';
import { NoAnswer } from './no-answer';
import { SentWords } from './sent-words.service';

const after = <Value>(seconds: number, value: Value) => timer(seconds * 1000).pipe(map(() => value));
const failed = (seconds: number, status: number) =>
  timer(seconds * 1000).pipe(switchMap(() => throwError(() => new HttpErrorResponse({ status }))));

/** Sends words, and notes in seconds when what becomes known of them. */
function setUp() {
  const { dispatch } = setUpStore();
  const words = TestBed.inject(SentWords);
  const start = Date.now();
  const log: string[] = [];
  const sent: number[] = [];
  const note = (event: string) => log.push(`${(Date.now() - start) / 1000} ${event}`);
  const send = (request$: Observable<string>, find$: Observable<string | undefined>, id = 'Hello') => {
    const counted$ = defer(() => {
      sent.push((Date.now() - start) / 1000);
      return request$;
    });
    words.send(id, counted$, find$).subscribe({
      next: (stored) => note(stored),
      error: (error: unknown) => {
        if (!(error instanceof NoAnswer)) return note('refused');
        note('given back');
        return (error as NoAnswer<string>).late$.subscribe({
          next: (stored) => note(`late ${stored}`),
          error: () => note('late no'),
        });
      },
    });
  };
  return { dispatch, log, sent, send };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('words that are sent', () => {
  const none = () => after(1, undefined);

  it.each([
    ['an answer', after(5, 'answer'), none(), ['5 answer']],
    ['a refusal', failed(5, 400), after(1, 'found'), ['5 refused']],
    ['a lost answer, and they are found', failed(5, 504), after(1, 'found'), ['6 found']],
    ['a lost answer, and they are not found', failed(5, 0), none(), ['6 refused']],
    ['a lost answer, and they are found late', failed(5, 504), after(45, 'found'), ['40 given back', '50 late found']],
    ['no answer, and they are found', NEVER, after(1, 'found'), ['31 found']],
    ['a late answer', after(45, 'answer'), none(), ['31 given back', '45 late answer']],
    [
      'a late answer from a server that is slow with everything',
      after(45, 'answer'),
      after(45, 'found'),
      ['40 given back', '45 late answer'],
    ],
    ['no answer, and they are found late', NEVER, after(45, 'found'), ['40 given back', '75 late found']],
    ['a late refusal', failed(45, 400), none(), ['31 given back', '45 late no']],
    ['no answer at all', NEVER, throwError(() => new Error('offline')), ['30 given back']],
  ])('get %s', (_, request$, find$, expected) => {
    const { log, send } = setUp();
    send(request$, find$);
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(expected);
  });

  it.each([
    ['wait for the answer to the first try', after(45, 'answer'), [0], ['31 given back', '45 answer']],
    [
      'go out if the first try was refused since',
      failed(45, 400),
      [0, 45],
      ['31 given back', '45 late no', '46 answer'],
    ],
    ['go out if the first try was lost since', failed(45, 0), [0, 45], ['31 given back', '46 late no', '46 answer']],
    ['go out if it has hung for two minutes', NEVER, [0, 141], ['31 given back', '71 given back', '142 answer']],
  ])('%s, when they are sent again', (_, first$, requests, expected) => {
    const { log, sent, send } = setUp();
    send(first$, none());
    const second$ = after(1, 'answer');
    vi.advanceTimersByTime(40_000);
    send(second$, none());
    if (requests[1] === 141) {
      vi.advanceTimersByTime(100_000);
      send(second$, none());
    }
    vi.advanceTimersByTime(300_000);
    expect([sent, log]).toEqual([requests, expected]);
  });

  it('are forgotten with the login', () => {
    const { dispatch, log, send } = setUp();
    send(after(45, 'answer'), none());
    vi.advanceTimersByTime(31_000);
    dispatch(AuthenticationActions.logout());
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(['31 given back']);
  });
});

import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { defer, map, NEVER, switchMap, throwError, timer, type Observable } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ReliableSender } from './reliable-sender.service';

const after = <Value>(seconds: number, value: Value) => timer(seconds * 1000).pipe(map(() => value));
const failed = (seconds: number, status: number) =>
  timer(seconds * 1000).pipe(switchMap(() => throwError(() => new HttpErrorResponse({ status }))));

/** Sends words, and notes in seconds when they go out and what becomes of them. */
function setUp() {
  const sender = TestBed.inject(ReliableSender);
  const start = Date.now();
  const log: string[] = [];
  const note = (event: string) => log.push(`${(Date.now() - start) / 1000} ${event}`);
  const send = (request$: Observable<string>, find$: Observable<string | undefined>) => {
    const noted$ = defer(() => {
      note('sent');
      return request$;
    });
    sender.send('Hello', noted$, find$).subscribe({ next: note, error: () => note('failed') });
  };
  return { log, send };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('words that are sent', () => {
  const none = () => after(1, undefined);
  let looks = 0;
  const later = defer(() => after(1, ++looks > 1 ? 'found' : undefined));

  it.each([
    ['an answer', after(5, 'answer'), none(), '5 answer'],
    ['a refusal', failed(5, 400), after(1, 'found'), '5 failed'],
    ['a lost answer, and they are found', failed(5, 504), after(45, 'found'), '50 found'],
    ['a lost answer, and they are not found', failed(5, 0), none(), '6 failed'],
    ['no answer, and they are found', NEVER, after(1, 'found'), '11 found'],
    ['no answer, and a second look finds them', NEVER, later, '41 found'],
    ['a late answer', after(45, 'answer'), none(), '45 answer'],
    ['a late refusal', failed(45, 400), none(), '45 failed'],
    ['an answer after more than a minute, as to all questions', after(70, 'answer'), after(65, undefined), '70 answer'],
    ['no answer, and are not found', NEVER, none(), '61 failed'],
    ['no answer at all', NEVER, throwError(() => new Error('offline')), '60 failed'],
  ])('get %s', (_, request$, find$, outcome) => {
    const { log, send } = setUp();
    send(request$, find$);
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(['0 sent', outcome]);
  });

  it.each([
    ['go out if the first try was refused', 400, Infinity, ['10 sent', '11 answer']],
    ['go out if the first try was lost', 0, Infinity, ['11 sent', '12 answer']],
    ['do not go out if the first try has arrived since', 0, 8, ['11 found']],
  ])('%s, when they are sent again', (_, status, arrival, outcome) => {
    const { log, send } = setUp();
    const start = Date.now();
    const find$ = defer(() => after(1, Date.now() - start < arrival * 1000 ? undefined : 'found'));
    send(failed(5, status), find$);
    vi.advanceTimersByTime(10_000);
    log.length = 0;
    send(after(1, 'answer'), find$);
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(outcome);
  });
});

import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { defer, map, NEVER, switchMap, throwError, timer, type Observable } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ReliableSender } from './reliable-sender.service';

const after = <Value>(seconds: number, value: Value) => timer(seconds * 1000).pipe(map(() => value));
const failed = (seconds: number, status: number) =>
  timer(seconds * 1000).pipe(switchMap(() => throwError(() => new HttpErrorResponse({ status }))));

/** Returns a function that sends a message, and a log with the times of each attempt and of the outcome, in seconds. */
function setUp() {
  const sender = TestBed.inject(ReliableSender);
  const start = Date.now();
  const log: string[] = [];
  const addToLog = (event: string) => log.push(`${(Date.now() - start) / 1000} ${event}`);
  const send = (request$: Observable<string>, find$: Observable<string | undefined>) => {
    const logged$ = defer(() => {
      addToLog('sent');
      return request$;
    });
    sender.send('Hello', logged$, find$).subscribe({ next: addToLog, error: () => addToLog('failed') });
  };
  return { log, send };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('ReliableSender', () => {
  const notFound = () => after(1, undefined);
  let checkCount = 0;
  const foundSecondTime$ = defer(() => after(1, ++checkCount > 1 ? 'found' : undefined));

  it.each([
    ['emits the response', after(5, 'response'), notFound(), '5 response'],
    ['fails immediately after a 4xx response', failed(5, 400), after(1, 'found'), '5 failed'],
    ['finds the stored text after a lost response', failed(5, 504), after(45, 'found'), '50 found'],
    ['fails after a lost response if no text is stored', failed(5, 0), notFound(), '6 failed'],
    ['finds the stored text while there is no response', NEVER, after(1, 'found'), '11 found'],
    ['finds the stored text on the second check', NEVER, foundSecondTime$, '41 found'],
    ['emits a response that arrives after several checks', after(45, 'response'), notFound(), '45 response'],
    ['fails after a late 4xx response', failed(45, 400), notFound(), '45 failed'],
    ['emits a response that arrives during the last check', after(70, 'response'), after(65, undefined), '70 response'],
    ['fails after a minute without a response or a stored text', NEVER, notFound(), '61 failed'],
    ['fails after a minute if the checks fail, too', NEVER, throwError(() => new Error('offline')), '60 failed'],
  ])('%s', (_, request$, find$, outcome) => {
    const { log, send } = setUp();
    send(request$, find$);
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(['0 sent', outcome]);
  });

  it.each([
    ['resends a rejected text immediately', 400, Infinity, ['10 sent', '11 response']],
    ['resends a lost text after checking that it is not stored', 0, Infinity, ['11 sent', '12 response']],
    ['does not resend a text that was stored after all', 0, 8, ['11 found']],
  ])('%s', (_, status, arrival, outcome) => {
    const { log, send } = setUp();
    const start = Date.now();
    const find$ = defer(() => after(1, Date.now() - start < arrival * 1000 ? undefined : 'found'));
    send(failed(5, status), find$);
    vi.advanceTimersByTime(10_000);
    log.length = 0;
    send(after(1, 'response'), find$);
    vi.advanceTimersByTime(300_000);
    expect(log).toEqual(outcome);
  });
});

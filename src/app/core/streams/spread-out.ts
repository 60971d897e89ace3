import { defer, filter, fromEvent, map, merge, switchMap, take, tap, timer, type MonoTypeOperatorFunction } from 'rxjs';
import { elapsedMs } from '../time/elapsed';
import { WAITS, waitWithin, type Wait } from './waits';

/**
 * Passes the latest value on at a moment of its own, so that a hall's phones do not all ask at once. Values that keep
 * coming pass no more than once in the longest wait. Whoever taps or comes back to the app waits no longer: a tap may
 * be about to open what is out of date.
 */
export function spreadOut<Value>(wait: Wait = WAITS.everybody): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let passedAt = 0;
      return values.pipe(
        switchMap((value) =>
          merge(
            timer(Math.max(waitWithin(wait), wait[1] - elapsedMs(passedAt))),
            fromEvent(document, 'click', { capture: true }),
            fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden)),
          ).pipe(
            take(1),
            map(() => value),
          ),
        ),
        tap(() => (passedAt = Date.now())),
      );
    });
}

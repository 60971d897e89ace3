import { defer, fromEvent, merge, NEVER, of, switchMap, take, timer, type Observable } from 'rxjs';

/** A browser's timer overflows, and fires at once, a little beyond this. */
const LONGEST_WAIT_MS = 24 * 24 * 60 * 60 * 1000;

/** Emits once the clock has reached a time: at once if it has, never if that is over 24 days off or no time at all. */
export function whenDue(time: number): Observable<void> {
  return defer(() => {
    const left = time - Date.now();
    if (left <= 0) return of(undefined);
    if (Number.isNaN(left) || left > LONGEST_WAIT_MS) return NEVER;
    // Timers sleep with the phone, so look at the clock again whenever it wakes.
    return merge(timer(left), fromEvent(document, 'visibilitychange')).pipe(
      take(1),
      switchMap(() => whenDue(time)),
    );
  });
}

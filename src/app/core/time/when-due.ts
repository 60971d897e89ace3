import { filter, fromEvent, interval, map, merge, startWith, take, type Observable } from 'rxjs';

/** Emits once the clock has reached a time: at once if it has, never if that is no time at all. */
export function whenDue(time: number): Observable<void> {
  // Timers sleep with the phone, so look at the clock whenever it wakes, too.
  return merge(interval(1000), fromEvent(document, 'visibilitychange')).pipe(
    startWith(undefined),
    filter(() => Date.now() >= time),
    take(1),
    map(() => undefined),
  );
}

import { debounce, defer, merge, NEVER, tap, timer, type MonoTypeOperatorFunction, type Observable } from 'rxjs';

/**
 * Passes the latest value on once no other has come for `silenceMs`. If they keep coming, it does so after
 * `longestWaitMs` at the latest, and at once when `urgent$` emits.
 */
export function onceQuiet<Value>(
  silenceMs: () => number,
  longestWaitMs: () => number,
  urgent$: Observable<unknown> = NEVER,
): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let latestBy = 0;
      return values.pipe(
        debounce(() => {
          latestBy ||= Date.now() + longestWaitMs();
          return merge(timer(Math.min(silenceMs(), Math.max(0, latestBy - Date.now()))), urgent$);
        }),
        tap(() => (latestBy = 0)),
      );
    });
}

import { debounce, defer, tap, timer, type MonoTypeOperatorFunction } from 'rxjs';

/**
 * Passes the latest value on once no other has come for `silenceMs`. If they keep coming, it does so after
 * `longestWaitMs` at the latest.
 */
export function onceQuiet<Value>(silenceMs: number, longestWaitMs: () => number): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let latestBy = 0;
      return values.pipe(
        debounce(() => {
          latestBy ||= Date.now() + longestWaitMs();
          return timer(Math.min(silenceMs, Math.max(0, latestBy - Date.now())));
        }),
        tap(() => (latestBy = 0)),
      );
    });
}

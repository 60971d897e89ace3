import { debounce, defer, tap, timer, type MonoTypeOperatorFunction } from 'rxjs';

/** Passes the latest value on after a silence, and now and then during a stream of values that knows none. */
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

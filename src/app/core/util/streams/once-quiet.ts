import { debounce, defer, merge, NEVER, tap, timer, type MonoTypeOperatorFunction, type Observable } from 'rxjs';
import { DELAYS, between } from './delays';

/**
 * Passes the latest value on once no other has come for a while, for what the people on a page keep changing. If they
 * never rest, it does so after a longer while, and at once when `urgent$` emits. Where `requests` are due for each
 * value, it takes so many times as long.
 */
export function onceQuiet<Value>(
  requests: () => number = () => 1,
  urgent$: Observable<unknown> = NEVER,
): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let latestBy = 0;
      return values.pipe(
        debounce(() => {
          latestBy ||= Date.now() + requests() * between(DELAYS.unrest);
          const silence = requests() * between(DELAYS.silence);
          return merge(timer(Math.min(silence, Math.max(0, latestBy - Date.now()))), urgent$);
        }),
        tap(() => (latestBy = 0)),
      );
    });
}

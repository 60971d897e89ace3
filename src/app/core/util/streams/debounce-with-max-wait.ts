import { debounce, defer, merge, NEVER, tap, timer, type MonoTypeOperatorFunction, type Observable } from 'rxjs';
import { DELAYS, randomBetween } from './delays';

/**
 * Passes the latest value on once no other has come for a while, for what the people on a page keep changing. If they
 * never rest, it does so after a longer while, and at once when `urgent$` emits. Where `requests` are due for each
 * value, it takes so many times as long.
 */
export function debounceWithMaxWait<Value>(
  requests: () => number = () => 1,
  urgent$: Observable<unknown> = NEVER,
): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let latestBy = 0;
      return values.pipe(
        debounce(() => {
          latestBy ||= Date.now() + requests() * randomBetween(DELAYS.maxWait);
          const silence = requests() * randomBetween(DELAYS.debounce);
          return merge(timer(Math.min(silence, Math.max(0, latestBy - Date.now()))), urgent$);
        }),
        tap(() => (latestBy = 0)),
      );
    });
}

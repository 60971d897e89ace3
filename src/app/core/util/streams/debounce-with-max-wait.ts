import { debounce, defer, merge, NEVER, tap, timer, type MonoTypeOperatorFunction, type Observable } from 'rxjs';
import { DELAYS, randomBetween } from './delays';

/**
 * Debounces values that many users keep changing, but emits at the latest after a maximum wait, or when `urgent$`
 * emits. If each value causes several requests, return their number from `requests`. The delays are multiplied by this
 * number.
 */
export function debounceWithMaxWait<Value>(
  requests: () => number = () => 1,
  urgent$: Observable<unknown> = NEVER,
): MonoTypeOperatorFunction<Value> {
  return (values) =>
    defer(() => {
      let deadline = 0;
      return values.pipe(
        debounce(() => {
          deadline ||= Date.now() + requests() * randomBetween(DELAYS.maxWait);
          const debounceMs = requests() * randomBetween(DELAYS.debounce);
          return merge(timer(Math.min(debounceMs, Math.max(0, deadline - Date.now()))), urgent$);
        }),
        tap(() => (deadline = 0)),
      );
    });
}

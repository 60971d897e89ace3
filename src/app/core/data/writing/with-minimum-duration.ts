import { forkJoin, map, timer, type Observable } from 'rxjs';

const DOUBLE_TAP_MS = 700;

/**
 * Delays the response until a double tap is over. Use it for a request that must not be sent twice, such as for an
 * e-mail. If the response came earlier, the second tap would send the request again.
 */
export function withMinimumDuration<Result>(response$: Observable<Result>): Observable<Result> {
  return forkJoin([response$, timer(DOUBLE_TAP_MS)]).pipe(map(([response]) => response));
}

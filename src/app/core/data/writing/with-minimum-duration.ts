import { forkJoin, map, timer, type Observable } from 'rxjs';

const DOUBLE_TAP_MS = 700;

/**
 * Keeps a request pending for at least the duration of a double tap, so that the second tap doesn't send it again. Use
 * it for a request that must not be sent twice, such as for an e-mail.
 */
export function withMinimumDuration<Result>(response$: Observable<Result>): Observable<Result> {
  return forkJoin([response$, timer(DOUBLE_TAP_MS)]).pipe(map(([response]) => response));
}

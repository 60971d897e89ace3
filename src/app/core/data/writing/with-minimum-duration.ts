import { forkJoin, map, timer, type Observable } from 'rxjs';

const DOUBLE_TAP_MS = 700;

/**
 * For what counts each time it is sent, as a mail or a call does. A server that answers within a double tap would be asked
 * twice, so the answer counts only after one.
 */
export function withMinimumDuration<Answer>(answer$: Observable<Answer>): Observable<Answer> {
  return forkJoin([answer$, timer(DOUBLE_TAP_MS)]).pipe(map(([answer]) => answer));
}

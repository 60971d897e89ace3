import { hasStatus } from '@core/api/http/http-status';
import { catchError, of, switchMap, throwError, timeout, TimeoutError, type Observable } from 'rxjs';

/** A server that has lost an answer is often slow with the next one, too. */
const CHECK_PATIENCE_MS = 60_000;

/**
 * For what must count once. If only the answer may have been lost, `findStored$` looks for it on the server. What it finds is
 * passed on as the answer, and nobody is told of a failure.
 */
export function sendOrFind<Result>(
  send$: Observable<Result>,
  findStored$: Observable<Result | undefined>,
  mayBeStored: (error: unknown) => boolean = isOutcomeUnknown,
): Observable<Result> {
  return send$.pipe(
    catchError((error: unknown) => {
      const fail$ = throwError(() => error);
      if (!mayBeStored(error)) return fail$;
      return tryFindStored(findStored$).pipe(switchMap((stored) => (stored === undefined ? fail$ : of(stored))));
    }),
  );
}

/** If the server cannot say, this finds nothing. */
export function tryFindStored<Result>(findStored$: Observable<Result | undefined>): Observable<Result | undefined> {
  return findStored$.pipe(
    timeout(CHECK_PATIENCE_MS),
    catchError(() => of(undefined)),
  );
}

export function isOutcomeUnknown(error: unknown): boolean {
  return error instanceof TimeoutError || hasStatus(error, 0, 502, 504);
}

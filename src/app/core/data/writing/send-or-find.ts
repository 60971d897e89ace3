import { hasStatus } from '@core/api/http/http-status';
import { catchError, of, switchMap, throwError, timeout, TimeoutError, type Observable } from 'rxjs';

/** The timeout for `findStored$`. It is long, because a server whose response was lost is often slow again. */
const CHECK_TIMEOUT_MS = 60_000;

/**
 * For a request that must not be sent twice. If the request fails, but the server may have stored the record,
 * `findStored$` looks for it on the server. If the record exists, it is emitted as the response, and no failure is
 * reported.
 */
export function sendOrFind<Result>(
  send$: Observable<Result>,
  findStored$: Observable<Result | undefined>,
  mayBeStored: (error: unknown) => boolean = isOutcomeUnknown,
): Observable<Result> {
  return send$.pipe(
    catchError((error: unknown) => {
      const failure$ = throwError(() => error);
      if (!mayBeStored(error)) return failure$;
      return tryFindStored(findStored$).pipe(switchMap((stored) => (stored === undefined ? failure$ : of(stored))));
    }),
  );
}

/** Like `findStored$`, but emits `undefined` if the request fails or takes too long. */
export function tryFindStored<Result>(findStored$: Observable<Result | undefined>): Observable<Result | undefined> {
  return findStored$.pipe(
    timeout(CHECK_TIMEOUT_MS),
    catchError(() => of(undefined)),
  );
}

export function isOutcomeUnknown(error: unknown): boolean {
  return error instanceof TimeoutError || hasStatus(error, 0, 502, 504);
}

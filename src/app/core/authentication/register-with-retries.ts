import { isNetworkOrServerError, isPermanentError } from '@core/api/http/http-status';
import { FIRST_DELAY_MS, MAX_RETRIES } from '@core/api/http/retry.interceptors';
import { backoffDelay } from '@core/util/streams/backoff-delay';
import { catchError, defer, merge, of, retry, switchMap, take, throwError, timer, type Observable } from 'rxjs';
import type { UserAuthInfo, UserEmailInfo } from './authentication.model';

/** How long the first request may take before a retry. A shorter time would increase the load on a busy server. */
const FIRST_TIMEOUT_MS = 60_000;

interface Requests {
  register$: Observable<UserAuthInfo>;
  checkEmailAddress$: Observable<UserEmailInfo>;
  login$: Observable<UserAuthInfo>;
}

/**
 * Retries a registration that fails or gets no response. Each retry first checks whether the account exists. If it
 * does, logs in instead, because the server would reject a second registration.
 */
export function registerWithRetries({ register$, checkEmailAddress$, login$ }: Requests): Observable<UserAuthInfo> {
  const logInOr = (otherwise$: Observable<UserAuthInfo>) =>
    checkEmailAddress$.pipe(switchMap(({ can_login }) => (can_login ? login$ : otherwise$)));
  return defer(() => {
    let attempts = 0;
    const attempt$: Observable<UserAuthInfo> = defer(() => {
      attempts++;
      const retry$ = timer(FIRST_TIMEOUT_MS * 2 ** (attempts - 1)).pipe(
        switchMap(() => logInOr(attempt$)),
        // If the retry fails with a 4xx response, the registration fails. After any other error, the delay restarts,
        // because the first request may still succeed.
        retry({ delay: (error: unknown) => (isPermanentError(error) ? throwError(() => error) : of(0)) }),
      );
      return merge(register$, retry$);
    }).pipe(
      take(1),
      catchError((error: unknown) => {
        const failure$ = throwError(() => error);
        if (isNetworkOrServerError(error) && attempts <= MAX_RETRIES)
          return timer(backoffDelay(attempts, FIRST_DELAY_MS)).pipe(switchMap(() => logInOr(attempt$)));
        // Checks again whether the account exists, because an earlier request may have created it since the last check.
        return isPermanentError(error) && attempts > 1 ? logInOr(failure$) : failure$;
      }),
    );
    return attempt$;
  });
}

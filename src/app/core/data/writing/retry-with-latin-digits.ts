import { isPermanentError } from '@core/api/http/http-status';
import { latinDigits } from '@core/util/text/latin-digits';
import { catchError, throwError, type Observable } from 'rxjs';

/**
 * Sends a code as typed. If the server rejects it, converts digits of other scripts, such as Arabic, to 0–9 and
 * retries, because an organiser may have stored the code in either form.
 */
export function retryWithLatinDigits<Result>(
  code: string,
  send: (code: string) => Observable<Result>,
): Observable<Result> {
  const latin = latinDigits(code);
  return send(code).pipe(
    catchError((error: unknown) => (latin !== code && isPermanentError(error) ? send(latin) : throwError(() => error))),
  );
}

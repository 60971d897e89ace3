import { catchError, throwError, type Observable } from 'rxjs';
import { isRefusal } from '../http/http-status';
import { latinDigits } from './latin-digits';

/** Sends a code as it was typed and, if that is refused, in 0–9: an organiser may have stored it either way. */
export function inEitherDigits<Answer>(code: string, send: (code: string) => Observable<Answer>): Observable<Answer> {
  const latin = latinDigits(code);
  return send(code).pipe(
    catchError((error: unknown) => (latin !== code && isRefusal(error) ? send(latin) : throwError(() => error))),
  );
}

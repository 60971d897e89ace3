import { HttpContextToken, HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { Observable, throwError, timeout } from 'rxjs';
import { isRefreshCall } from './auth.interceptor';

const LONGEST_SILENCE_MS = 20_000;
/**
 * The addresses whose answer has been given up before. The server may only be slow, so from then on it gets twice as
 * long: given the same time again, its answer would never come.
 */
const silentBefore = new Set<string>();

/** Whether a request may be given up. Noted on the request, as that may be sent again, such as with a new token. */
const MAY_BE_LOST = new HttpContextToken(() => false);

/** True while a read in `givenUpIfSilent` sends a request, or goes on from one answer to the next request. */
let isRepeatedRead = false;

function during<Result>(value: boolean, run: () => Result): Result {
  const before = isRepeatedRead;
  isRepeatedRead = value;
  try {
    return run();
  } finally {
    isRepeatedRead = before;
  }
}

/**
 * Fails a request of this read if its answer does not come, since whoever waits for it would wait for ever. An answer
 * that comes slowly is let come. Use this for a read that is made again if it fails, or that its caller can do without.
 * No other request is ever given up: the server may have done what was asked, or may need time to make the answer, and
 * a token may count once.
 *
 * It covers requests that are sent at once or follow from an answer. A request that first waits for something else has
 * to be wrapped by itself.
 */
export function givenUpIfSilent<Answer>(read$: Observable<Answer>): Observable<Answer> {
  return new Observable((follower) => {
    const before = isRepeatedRead;
    // What follows from the answer is no longer part of the read.
    return during(true, () =>
      read$.subscribe({
        next: (answer) => during(before, () => follower.next(answer)),
        error: (error: unknown) => during(before, () => follower.error(error)),
        complete: () => during(before, () => follower.complete()),
      }),
    );
  });
}

export const silenceInterceptor: HttpInterceptorFn = (request, next) => {
  // A read may have to renew the login's token first. That is never given up, as a token may be renewed only once.
  if (isRepeatedRead && !isRefreshCall(request.url)) request.context.set(MAY_BE_LOST, true);
  if (!request.context.get(MAY_BE_LOST)) return next(request);
  const url = request.urlWithParams;
  const answer$ = next(request.clone({ reportDownloadProgress: true })).pipe(
    timeout({
      each: silentBefore.has(url) ? 2 * LONGEST_SILENCE_MS : LONGEST_SILENCE_MS,
      with: () => {
        silentBefore.add(url);
        return throwError(() => new HttpErrorResponse({ url, statusText: 'No answer' }));
      },
    }),
  );
  // What the read sends in answer to this request is part of the read, too.
  return givenUpIfSilent(answer$);
};

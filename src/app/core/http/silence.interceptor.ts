import { HttpContextToken, HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { Observable, throwError, timeout } from 'rxjs';
import { isRefreshCall } from './auth.interceptor';

const LONGEST_SILENCE_MS = 20_000;
/** Whose answer has been given up before may only be slow, and gets twice as long. Otherwise it would never come. */
const silentBefore = new Set<string>();

/** Kept with the request, which may itself be sent again, as after a new token. */
const MAY_BE_LOST = new HttpContextToken(() => false);

/** True while a read that is made again if it fails sends a request, or goes on from one answer to the next request. */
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
 * For a read that its caller makes again if it fails, or can do without: a request of it whose answer does not come
 * counts as lost, or whoever waits for it would wait for ever. A slow one is let come. No other request is ever given up:
 * the server may have done what was asked, or have to make the answer first, and a token may count once.
 *
 * It covers what is sent at once or follows from an answer. A request that first waits for something else needs its own.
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
  // A read may have to renew the login's token first, and that counts once.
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
  // One request of a read may follow from the answer to another.
  return givenUpIfSilent(answer$);
};

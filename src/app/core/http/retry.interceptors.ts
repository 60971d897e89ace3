import { HttpResponse, type HttpHandlerFn, type HttpInterceptorFn, type HttpRequest } from '@angular/common/http';
import { inject } from '@angular/core';
import {
  catchError,
  defer,
  EMPTY,
  expand,
  mergeMap,
  of,
  retry,
  takeWhile,
  tap,
  throwError,
  timer,
  type Observable,
} from 'rxjs';
import { FailedReads } from '../loading/failed-reads.service';
import { growingPause } from '../streams/growing-pause';
import { isRefusal, isServerError, isTooBusy } from './http-status';

export const FIRST_DELAY_MS = 300;
export const MAX_REPEATS = 5;
/** A slow server needs its time, and would only get slower if it were asked again sooner. */
const LONGEST_SILENCE_MS = 60_000;
/** Without the registration, which must not be made twice. `AuthenticationApiService` sees to its repeats. */
const LOGIN_STEPS = /\/(check-email|auth\/login|verify-passcode)\//;

/**
 * Repeats a request that the server refused for load. A question that is still refused then is sent once from now on,
 * whenever it is asked again, until the server answers it.
 */
export const retryInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.method !== 'GET') return sendWithBackOff(request, next, isTooBusy);
  const { timesTooBusy } = inject(FailedReads);
  const address = request.urlWithParams;
  const mayRepeat = (error: unknown) => {
    if (!isTooBusy(error)) return false;
    const times = (timesTooBusy.get(address) ?? 0) + 1;
    timesTooBusy.set(address, times);
    return times <= MAX_REPEATS;
  };
  return sendWithBackOff(request, next, mayRepeat).pipe(tap({ complete: () => timesTooBusy.delete(address) }));
};

/**
 * Repeats a login step that failed on the network or the server, as a whole hall logs in within the same minute. One
 * that stays silent is repeated too.
 */
export const authRetryInterceptor: HttpInterceptorFn = (request, next) =>
  LOGIN_STEPS.test(request.url) ? repeatIfSilent(sendWithBackOff(request, next, isServerError)) : next(request);

/** Sends the request again beside the first. The first answer counts, and a failure only once no other is on its way. */
export function repeatIfSilent<Event>(send$: Observable<Event>): Observable<Event> {
  return defer(() => {
    let underWay = 0;
    return of(0).pipe(
      expand((_, repeat) => timer(LONGEST_SILENCE_MS * 2 ** repeat)),
      mergeMap(() => {
        underWay++;
        return send$.pipe(
          catchError((error: unknown) => (--underWay > 0 && !isRefusal(error) ? EMPTY : throwError(() => error))),
        );
      }),
      takeWhile((event) => !(event instanceof HttpResponse), true),
    );
  });
}

function sendWithBackOff(request: HttpRequest<unknown>, next: HttpHandlerFn, mayRepeat: (error: unknown) => boolean) {
  return defer(() => next(request)).pipe(
    retry({
      count: MAX_REPEATS,
      delay: (error: unknown, repeat) =>
        mayRepeat(error) ? timer(growingPause(repeat, FIRST_DELAY_MS)) : throwError(() => error),
    }),
  );
}

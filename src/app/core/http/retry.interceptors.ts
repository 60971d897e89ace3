import { HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, retry, tap, throwError, timer } from 'rxjs';
import { FailedReads } from '../loading/failed-reads.service';
import { growingPause } from '../streams/growing-pause';
import { LOGS_IN } from './first-answer.interceptor';
import { isServerError, isTooBusy } from './http-status';

export const FIRST_DELAY_MS = 300;
export const MAX_REPEATS = 5;
/** Without the registration, which must not be made twice. `AuthenticationApiService` sees to its repeats. */
const LOGIN_STEPS = /\/(check-email|auth\/login|verify-passcode)\//;

/** Repeats a request after growing pauses, some ten seconds in all. */
export const repeatIf = <Answer>(mayRepeat: (error: unknown) => boolean) =>
  retry<Answer>({
    count: MAX_REPEATS,
    delay: (error: unknown, repeat) =>
      mayRepeat(error) ? timer(growingPause(repeat, FIRST_DELAY_MS)) : throwError(() => error),
  });

/**
 * Repeats a request that the server refused for load. A question that is still refused then is sent once from now on,
 * whenever it is asked again, until the server answers it.
 */
export const retryInterceptor: HttpInterceptorFn = (request, next) => {
  const sent$ = defer(() => next(request));
  if (request.method !== 'GET') return sent$.pipe(repeatIf(isTooBusy));
  const { timesTooBusy } = inject(FailedReads);
  const address = request.urlWithParams;
  const mayRepeat = (error: unknown) => {
    if (!isTooBusy(error)) return false;
    const times = (timesTooBusy.get(address) ?? 0) + 1;
    timesTooBusy.set(address, times);
    return times <= MAX_REPEATS;
  };
  return sent$.pipe(
    repeatIf(mayRepeat),
    // Whoever takes only the first value never sees the end.
    tap((event) => event instanceof HttpResponse && timesTooBusy.delete(address)),
  );
};

/** Repeats a login step that failed on the network or the server, as a whole hall logs in within the same minute. */
export const authRetryInterceptor: HttpInterceptorFn = (request, next) =>
  LOGIN_STEPS.test(request.url)
    ? defer(() => next(request.clone({ context: LOGS_IN }))).pipe(repeatIf(isServerError))
    : next(request);

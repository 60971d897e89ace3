import type { HttpHandlerFn, HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { defer, retry, throwError, timer } from 'rxjs';
import { growingPause } from '../streams/growing-pause';
import { hasStatus, isServerError } from './http-status';

export const FIRST_DELAY_MS = 300;
export const MAX_REPEATS = 5;
/** Without the registration, which must not be made twice. `AuthenticationApiService` sees to its repeats. */
const LOGIN_STEPS = /\/(check-email|auth\/login)\//;

/** Repeats a request that the server refused for load. */
export const retryInterceptor: HttpInterceptorFn = (request, next) =>
  sendWithBackOff(request, next, (error) => hasStatus(error, 429, 503));

/** Repeats a login step that failed on the network or the server: a whole hall logs in within the same minute. */
export const authRetryInterceptor: HttpInterceptorFn = (request, next) =>
  LOGIN_STEPS.test(request.url) ? sendWithBackOff(request, next, isServerError) : next(request);

function sendWithBackOff(request: HttpRequest<unknown>, next: HttpHandlerFn, mayRepeat: (error: unknown) => boolean) {
  return defer(() => next(request)).pipe(
    retry({
      count: MAX_REPEATS,
      delay: (error: unknown, repeat) =>
        mayRepeat(error) ? timer(growingPause(repeat, FIRST_DELAY_MS)) : throwError(() => error),
    }),
  );
}

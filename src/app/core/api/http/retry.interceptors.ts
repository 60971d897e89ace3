import { HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { backoffDelay } from '@core/util/streams/backoff-delay';
import { defer, retry, tap, throwError, timer } from 'rxjs';
import { LOGIN_REQUEST } from './hedging.interceptor';
import { isNetworkOrServerError, isTooBusy } from './http-status';
import { ReadRetryService } from './read-retry.service';

export const FIRST_DELAY_MS = 300;
export const MAX_RETRIES = 5;
/** Excludes the registration, because `registerWithRetries` must check whether the account exists before each retry. */
const LOGIN_URLS = /\/(check-email|auth\/login|verify-passcode)\//;

/** Retries with exponential backoff, for about ten seconds in total. */
export const retryIf = <Result>(mayRetry: (error: unknown) => boolean) =>
  retry<Result>({
    count: MAX_RETRIES,
    delay: (error: unknown, failures) =>
      mayRetry(error) ? timer(backoffDelay(failures, FIRST_DELAY_MS)) : throwError(() => error),
  });

/**
 * Retries a request after a 429 or 503. Once all retries of a GET have failed, later requests to the same URL are not
 * retried until one of them succeeds.
 */
export const retryInterceptor: HttpInterceptorFn = (request, next) => {
  const response$ = defer(() => next(request));
  if (request.method !== 'GET') return response$.pipe(retryIf(isTooBusy));
  const { tooBusyCounts } = inject(ReadRetryService);
  const url = request.urlWithParams;
  const mayRetry = (error: unknown) => {
    if (!isTooBusy(error)) return false;
    const count = (tooBusyCounts.get(url) ?? 0) + 1;
    tooBusyCounts.set(url, count);
    return count <= MAX_RETRIES;
  };
  return response$.pipe(
    retryIf(mayRetry),
    // Resets the count on the response, not on completion, which a subscriber with `take(1)` never gets.
    tap((event) => event instanceof HttpResponse && tooBusyCounts.delete(url)),
  );
};

/**
 * Retries a login request after a network or server error. Such errors are likely, because all attendees log in within
 * the same minute.
 */
export const authRetryInterceptor: HttpInterceptorFn = (request, next) =>
  LOGIN_URLS.test(request.url)
    ? defer(() => next(request.clone({ context: LOGIN_REQUEST }))).pipe(retryIf(isNetworkOrServerError))
    : next(request);

import {
  HttpContext,
  HttpContextToken,
  HttpEventType,
  type HttpEvent,
  type HttpInterceptorFn,
  type HttpRequest,
} from '@angular/common/http';
import { inject } from '@angular/core';
import { backoffDelay } from '@core/util/streams/backoff-delay';
import { filter, merge, Observable, Subject, Subscription, switchMap, timer } from 'rxjs';
import { isPermanentError } from './http-status';
import { ReadRetryService } from './read-retry.service';

const DEFAULT_DELAY_MS = 20_000;
/**
 * Limits the delay before the first resend. This delay depends on how long the last response took, which may seem to be
 * hours if the device was asleep.
 */
const MAX_DELAY_MS = 60_000;
/** "Try again" and a restored connection resend a request only if it is older than this. */
const MIN_AGE_MS = 4000;

/** The usual delay before the first resend. `Infinity` disables hedging. By default, only GETs are hedged. */
const HEDGE_DELAY_MS = new HttpContextToken<number | undefined>(() => undefined);

/** Disables hedging for a GET that has side effects. */
export const NOT_REPEATABLE = new HttpContext().set(HEDGE_DELAY_MS, Infinity);
/** Enables hedging for a POST that has no side effects. */
export const REPEATABLE = new HttpContext().set(HEDGE_DELAY_MS, DEFAULT_DELAY_MS);
/**
 * Hedges a login request after a longer delay, because logins cost the server more, and all attendees log in within one
 * minute.
 */
export const LOGIN_REQUEST = new HttpContext().set(HEDGE_DELAY_MS, 2 * DEFAULT_DELAY_MS);

const hedgeDelayOf = ({ context, method }: HttpRequest<unknown>) =>
  context.get(HEDGE_DELAY_MS) ?? (method === 'GET' ? DEFAULT_DELAY_MS : Infinity);

/** Whether the request may be sent twice, and cancelled when its response is no longer needed. */
export const isRepeatable = (request: HttpRequest<unknown>) => hedgeDelayOf(request) < Infinity;

/**
 * Hedges requests: if no response comes, sends another request, and takes the first response to either. Further
 * requests follow with exponential backoff, with two in flight at most. There is no timeout, because responses are
 * often slow when all attendees are online. A permanent error, such as a 404, fails immediately. Other errors fail only
 * if no other request is in flight.
 */
export const hedgingInterceptor: HttpInterceptorFn = (request, next) => {
  if (!isRepeatable(request)) return next(request);
  const readRetry = inject(ReadRetryService);

  return new Observable<HttpEvent<unknown>>((subscriber) => {
    const inFlight: Subscription[] = [];
    const activity = new Subject<void>();
    let attempts = 0;
    let sentAt = 0;

    const handleEvent = (event: HttpEvent<unknown>, startedAt: number) => {
      if (event.type === HttpEventType.Response) {
        readRetry.lastResponseDurationMs = Date.now() - startedAt;
        subscriber.next(event);
        subscriber.complete();
      } else if (event.type === HttpEventType.DownloadProgress) {
        activity.next();
      }
    };

    const send = () => {
      // Cancels the newer of the two requests, which may hang on a dead connection. Keeps the older request, because a
      // slow server responds to it first.
      if (inFlight.length > 1) inFlight.pop()?.unsubscribe();
      const subscription = new Subscription();
      inFlight.push(subscription);
      [attempts, sentAt] = [attempts + 1, Date.now()];
      activity.next();
      const handleError = (error: unknown) => {
        inFlight.splice(inFlight.indexOf(subscription), 1);
        if (inFlight.length === 0 || isPermanentError(error)) subscriber.error(error);
      };
      const startedAt = sentAt;
      const response$ = next(request.clone({ reportDownloadProgress: true }));
      subscription.add(response$.subscribe({ next: (event) => handleEvent(event, startedAt), error: handleError }));
    };

    // Waits at least as long as the last response took, because the server may just be slow.
    const firstDelayMs = Math.min(Math.max(hedgeDelayOf(request), readRetry.lastResponseDurationMs), MAX_DELAY_MS);
    subscriber.add(() => inFlight.forEach((subscription) => subscription.unsubscribe()));
    subscriber.add(
      merge(
        activity.pipe(switchMap(() => timer(backoffDelay(attempts, firstDelayMs, Infinity)))),
        readRetry.tryAgain$.pipe(filter(() => Date.now() - sentAt > MIN_AGE_MS)),
      ).subscribe(send),
    );
    send();
  });
};

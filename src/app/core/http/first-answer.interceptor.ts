import {
  HttpContext,
  HttpContextToken,
  HttpEventType,
  type HttpEvent,
  type HttpInterceptorFn,
  type HttpRequest,
} from '@angular/common/http';
import { inject } from '@angular/core';
import { filter, merge, Observable, Subject, Subscription, switchMap, timer } from 'rxjs';
import { FailedReads } from '../loading/failed-reads.service';
import { growingPause } from '../streams/growing-pause';
import { isRefusal } from './http-status';

/** The first pause before a silent request is sent again. */
const SILENCE_MS = 20_000;
/** The longest first pause. An answer may seem to have taken hours if the device has slept meanwhile. */
const LONGEST_SILENCE_MS = 60_000;
/** "Try again" and the return of the network do not repeat what has only just been sent. */
const JUST_SENT_MS = 4000;

/** How long a request may be silent at first. Where nothing is said, a GET is a question, and all else is not. */
const PATIENCE_MS = new HttpContextToken<number | undefined>(() => undefined);

/** For a GET that counts once or makes the server do something. It is sent once, and waited for. */
export const DOES_SOMETHING = new HttpContext().set(PATIENCE_MS, Infinity);
/** For a POST that does neither. */
export const JUST_ASKS = new HttpContext().set(PATIENCE_MS, SILENCE_MS);
/** For a step of a login, which costs the server more: a whole hall logs in within the same minute. */
export const LOGS_IN = new HttpContext().set(PATIENCE_MS, 2 * SILENCE_MS);

const patienceWith = ({ context, method }: HttpRequest<unknown>) =>
  context.get(PATIENCE_MS) ?? (method === 'GET' ? SILENCE_MS : Infinity);

/** A question may be sent again, and given up when nobody waits for its answer any more. */
export const isQuestion = (request: HttpRequest<unknown>) => patienceWith(request) < Infinity;

/**
 * Sends a question again if nothing is heard of its answer, and takes whichever answer comes first. No request is given
 * up for being slow: in a full hall, its answer often comes late. After growing pauses, more follow, but no more than
 * two are on their way at a time. An error counts once none is left, and a refusal at once.
 */
export const firstAnswerInterceptor: HttpInterceptorFn = (request, next) => {
  if (!isQuestion(request)) return next(request);
  const reads = inject(FailedReads);

  return new Observable<HttpEvent<unknown>>((follower) => {
    const onTheirWay: Subscription[] = [];
    const signsOfLife = new Subject<void>();
    let [sent, sentAt] = [0, 0];

    const hear = (event: HttpEvent<unknown>, since: number) => {
      if (event.type === HttpEventType.Response) {
        reads.lastAnswerMs = Date.now() - since;
        follower.next(event);
        follower.complete();
      } else if (event.type === HttpEventType.DownloadProgress) {
        signsOfLife.next();
      }
    };

    const send = () => {
      // The first stays, since its answer is the next to come from a slow server. The other may have met a dead network.
      if (onTheirWay.length > 1) onTheirWay.pop()?.unsubscribe();
      const one = new Subscription();
      onTheirWay.push(one);
      [sent, sentAt] = [sent + 1, Date.now()];
      signsOfLife.next();
      const lose = (error: unknown) => {
        onTheirWay.splice(onTheirWay.indexOf(one), 1);
        if (onTheirWay.length === 0 || isRefusal(error)) follower.error(error);
      };
      const since = sentAt;
      const answer$ = next(request.clone({ reportDownloadProgress: true }));
      one.add(answer$.subscribe({ next: (event) => hear(event, since), error: lose }));
    };

    // Where the server is slow with all its answers, this one is not late yet.
    const patienceMs = Math.min(Math.max(patienceWith(request), reads.lastAnswerMs), LONGEST_SILENCE_MS);
    follower.add(() => onTheirWay.forEach((one) => one.unsubscribe()));
    follower.add(
      merge(
        signsOfLife.pipe(switchMap(() => timer(growingPause(sent, patienceMs, Infinity)))),
        reads.tryAgain$.pipe(filter(() => Date.now() - sentAt > JUST_SENT_MS)),
      ).subscribe(send),
    );
    send();
  });
};

import { afterNextRender, computed, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  concat,
  defer,
  EMPTY,
  filter,
  finalize,
  fromEvent,
  map,
  merge,
  mergeMap,
  NEVER,
  of,
  share,
  startWith,
  Subject,
  switchAll,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { isRefusal, NoAnswerYet } from '../http/http-status';
import { growingPause } from '../streams/growing-pause';
import { spreadOut } from '../streams/spread-out';

/**
 * The first pause before a read is sent again. If the page came back sooner, a tap that was meant for "Try again" could
 * hit what takes the button's place.
 */
const TIME_TO_TAP_MS = 4000;

/** After that, whoever waits for an answer is told that there is none yet. */
export const PATIENCE_MS = 20_000;

/**
 * Sends failed reads again: after a while, at "Try again", and when the device is back online. Pages do nothing for it.
 */
@Service()
export class FailedReads {
  private readonly asked = new Subject<void>();
  private readonly underWay = signal<readonly Observable<unknown>[]>([]);
  /** Whether the user has asked for what is under way. Only then do spinners show it. */
  private readonly isAwaited = signal(false);

  /**
   * Components are told first. If a list then asks for its next page anew, its effect need not send the old request.
   */
  private readonly turns$ = merge(this.asked, fromEvent(window, 'online').pipe(spreadOut())).pipe(
    mergeMap(() => ['components', 'effects'] as const),
    share(),
  );

  /** The user has asked for it, or the device is back online. */
  readonly tryAgain$ = this.turns$.pipe(filter((turn) => turn === 'effects'));
  readonly componentsTryAgain$ = this.turns$.pipe(filter((turn) => turn === 'components'));

  /** Emits while an answer comes so slowly that its page would otherwise be said to have none. */
  readonly slowAnswers = new Subject<void>();

  /** How long the last answer took, by which to tell a slow server from a lost request. */
  lastAnswerMs = 0;

  readonly isTryingAgain = computed(() => this.isAwaited() && this.underWay().length > 0);

  tryAgain(): void {
    this.isAwaited.set(true);
    this.asked.next();
  }

  /**
   * Emits once when it is time to send a read again that has failed so many times: `true` if the user has asked for it
   * or the device is back online, `false` after a growing pause. If the server has said no, there is no such pause.
   */
  nextTry(error: unknown, tries: number, firstPauseMs = TIME_TO_TAP_MS): Observable<boolean> {
    const due$ = isRefusal(error) ? NEVER : timer(growingPause(tries, firstPauseMs)).pipe(map(() => false));
    return merge(this.tryAgain$.pipe(map(() => true)), due$).pipe(take(1));
  }

  /**
   * Sends the read until there is an answer. After a failure it emits what `onFailure` returns, and goes on. So it does
   * after 20 seconds without an answer, which is still waited for.
   */
  untilAnswered<Answer, Failure>(
    read$: Observable<Answer>,
    onFailure: (error: unknown) => Failure,
    nextTry = (error: unknown, failures: number) => this.nextTry(error, failures),
  ): Observable<Answer | Failure> {
    let failures = 0;
    let isAsked = true;
    const tell = (error: unknown) => {
      // A failure is told once. If a repeat that nobody has asked for is lost too, nothing has changed.
      const isNews = isAsked || isRefusal(error);
      isAsked = false;
      return isNews ? of(onFailure(error)) : EMPTY;
    };
    const tellSilence = (isAskedAgain: boolean) => {
      isAsked ||= isAskedAgain;
      return tell(new NoAnswerYet());
    };
    return defer(() => this.patiently(failures ? this.again(read$, isAsked) : read$, tellSilence)).pipe(
      catchError((error: unknown, again$) =>
        concat(
          tell(error),
          nextTry(error, ++failures).pipe(
            take(1),
            switchMap((asked) => {
              isAsked = asked;
              return again$;
            }),
          ),
        ),
      ),
    );
  }

  /**
   * Follows a read to its end. While it has no answer, emits what `onSilence` does: after 20 seconds, and 20 seconds
   * after each "Try again", then given `true`.
   */
  patiently<Answer, Notice>(
    read$: Observable<Answer>,
    onSilence: (isAskedAgain: boolean) => Observable<Notice>,
  ): Observable<Answer | Notice> {
    return defer(() => {
      const ended = new Subject<void>();
      const end = () => ended.next();
      const patience$ = this.slowAnswers.pipe(
        startWith(undefined),
        switchMap(() => timer(PATIENCE_MS)),
        take(1),
      );
      const silence$ = this.tryAgain$.pipe(
        map(() => this.again(patience$).pipe(map(() => true))),
        startWith(patience$.pipe(map(() => false))),
        switchAll(),
        mergeMap(onSilence),
        takeUntil(ended),
      );
      return merge(silence$, read$.pipe(tap({ next: end, error: end, complete: end })));
    });
  }

  /** For a read that has failed before. */
  again<Result>(read$: Observable<Result>, isAsked = true): Observable<Result> {
    return defer(() => {
      this.isAwaited.update((isAwaited) => isAsked || (isAwaited && this.underWay().length > 0));
      this.underWay.update((reads) => [...reads, read$]);
      return read$.pipe(
        // Once the page has failed again, its user need not wait for the menu, or whatever else is still on its way.
        tap({ error: () => isAsked && this.underWay.set([]) }),
        finalize(() => this.underWay.update((reads) => reads.filter((other) => other !== read$))),
      );
    });
  }
}

/**
 * Calls `reload` at "Try again" and when the device is back online, if the component's own read has failed by then.
 * Effects with `readLatest` and the like do not need this.
 */
export function onTryAgain(hasFailed: () => unknown, reload: () => void): void {
  // A page that is just opening has no inputs yet, and nothing that has failed.
  let isDrawn = false;
  afterNextRender(() => (isDrawn = true));
  inject(FailedReads)
    .componentsTryAgain$.pipe(takeUntilDestroyed())
    .subscribe(() => {
      if (isDrawn && hasFailed()) reload();
    });
}

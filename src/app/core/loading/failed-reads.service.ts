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
  Subject,
  switchMap,
  take,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { isRefusal } from '../http/http-status';
import { givenUpIfSilent } from '../http/silence.interceptor';
import { growingPause } from '../streams/growing-pause';
import { spreadOut } from '../streams/spread-out';

/** Whoever is about to tap "Try again" should not hit what takes its place. */
const TIME_TO_TAP_MS = 4000;

/** Has whatever failed to load sent again, so that nobody has to think of it, and no page to wire its failure card. */
@Service()
export class FailedReads {
  private readonly asked = new Subject<void>();
  private readonly underWay = signal<readonly Observable<unknown>[]>([]);
  /** Somebody waits for what is under way. What is repeated by itself shows no sign of it. */
  private readonly isAwaited = signal(false);

  /** Components come first: what a list asks for anew, such as its next page, need not be sent by its effect too. */
  private readonly turns$ = merge(this.asked, fromEvent(window, 'online').pipe(spreadOut())).pipe(
    mergeMap(() => ['components', 'effects'] as const),
    share(),
  );

  /** The user has asked for it, or the device is back online. */
  readonly tryAgain$ = this.turns$.pipe(filter((turn) => turn === 'effects'));
  readonly componentsTryAgain$ = this.turns$.pipe(filter((turn) => turn === 'components'));

  readonly isTryingAgain = computed(() => this.isAwaited() && this.underWay().length > 0);

  tryAgain(): void {
    this.isAwaited.set(true);
    this.asked.next();
  }

  /**
   * Emits when a read that has failed so many times is due again, and whether somebody has asked for it. By itself it
   * comes round after a growing pause, unless the server has said no.
   */
  nextTry(error: unknown, tries: number, firstPauseMs = TIME_TO_TAP_MS): Observable<boolean> {
    const due$ = isRefusal(error) ? NEVER : timer(growingPause(tries, firstPauseMs)).pipe(map(() => false));
    return merge(this.tryAgain$.pipe(map(() => true)), due$).pipe(take(1));
  }

  /**
   * Sends the read until there is an answer, and meanwhile passes on what a failure gives. A request without an answer
   * fails after 20 seconds of silence.
   */
  untilAnswered<Answer, Failure>(
    read$: Observable<Answer>,
    onFailure: (error: unknown) => Failure,
    nextTry = (error: unknown, failures: number) => this.nextTry(error, failures),
  ): Observable<Answer | Failure> {
    let failures = 0;
    let isAsked = true;
    const sent$ = givenUpIfSilent(read$);
    return defer(() => (failures ? this.again(sent$, isAsked) : sent$)).pipe(
      catchError((error: unknown, again$) =>
        concat(
          // What is lost again by itself changes nothing.
          isAsked || isRefusal(error) ? of(onFailure(error)) : EMPTY,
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

  /** For a read that has failed before. */
  again<Result>(read$: Observable<Result>, isAsked = true): Observable<Result> {
    return defer(() => {
      this.isAwaited.update((isAwaited) => isAsked || (isAwaited && this.underWay().length > 0));
      this.underWay.update((reads) => [...reads, read$]);
      return read$.pipe(
        // Whose page has failed again need not wait for the menu, or whatever else is still on its way.
        tap({ error: () => isAsked && this.underWay.set([]) }),
        finalize(() => this.underWay.update((reads) => reads.filter((other) => other !== read$))),
      );
    });
  }
}

/** For what a component or its own store reads; whatever goes through `readLatest` and the like needs nothing. */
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

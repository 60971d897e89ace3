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

/**
 * The first pause before a read is sent again. If the page came back sooner, a tap that was meant for "Try again" could
 * hit what takes the button's place.
 */
const TIME_TO_TAP_MS = 4000;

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
   * Sends the read until there is an answer. After a failure it emits what `onFailure` returns, and goes on. A request
   * without an answer fails after 20 seconds of silence.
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
          // A failure is told once. If a repeat that nobody has asked for is lost too, nothing has changed.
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

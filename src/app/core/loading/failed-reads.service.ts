import { computed, Service, signal } from '@angular/core';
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
  NEVER,
  of,
  share,
  startWith,
  Subject,
  switchMap,
  take,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { isRefusal, isTooBusy } from '../http/http-status';
import { growingPause } from '../streams/growing-pause';
import { spreadOut } from '../streams/spread-out';

/**
 * The first pause before a read is sent again. If the page came back sooner, a tap that was meant for "Try again" could
 * hit what takes the button's place.
 */
const TIME_TO_TAP_MS = 4000;

/** The first and the longest pause for a busy server. */
const BUSY_MS = 10_000;
const LONGEST_BUSY_MS = 300_000;

/** After that, whatever shows that an answer is awaited says that it takes long. */
const LONG_MS = 20_000;

/**
 * Sends failed reads again: after a while, at "Try again", and when the device is back online. Pages do nothing for it.
 */
@Service()
export class FailedReads {
  private readonly asked = new Subject<'page' | undefined>();
  private readonly underWay = signal<readonly Observable<unknown>[]>([]);
  /** Whether the user has asked for what is under way. Only then do spinners show it. */
  private readonly isAwaited = signal(false);

  /** The user has asked for it, or the device is back online. */
  readonly tryAgain$ = merge(this.asked, fromEvent(window, 'online').pipe(spreadOut())).pipe(
    map(() => undefined),
    share(),
  );

  /** A tap has led to the page on show, which is then read again: its user has been told that something is new there. */
  readonly pageAsked$ = this.asked.pipe(filter((what) => what === 'page'));

  /** For whatever shows that an answer is awaited: whether it has done so for long, since it began or since "Try again". */
  readonly takesLong$ = this.tryAgain$.pipe(
    startWith(undefined),
    switchMap(() =>
      timer(LONG_MS).pipe(
        map(() => true),
        startWith(false),
      ),
    ),
  );

  /** How often in a row the server was too busy for a question, by its address. */
  readonly timesTooBusy = new Map<string, number>();

  /** How long the last answer took, by which to tell a slow server from a lost request. */
  lastAnswerMs = 0;

  readonly isTryingAgain = computed(() => this.isAwaited() && this.underWay().length > 0);

  tryAgain(what?: 'page'): void {
    this.isAwaited.set(true);
    this.asked.next(what);
  }

  /**
   * Emits once when it is time to send a read again that has failed so many times: `true` if the user has asked for it
   * or the device is back online, `false` after a growing pause. If the server has said no, there is no such pause.
   */
  nextTry(error: unknown, tries: number, firstPauseMs = TIME_TO_TAP_MS): Observable<boolean> {
    const pause = isTooBusy(error) ? growingPause(tries, BUSY_MS, LONGEST_BUSY_MS) : growingPause(tries, firstPauseMs);
    const due$ = isRefusal(error) ? NEVER : timer(pause).pipe(map(() => false));
    return merge(this.tryAgain$.pipe(map(() => true)), due$).pipe(take(1));
  }

  /**
   * Sends the read until there is an answer. After a failure it emits what `onFailure` returns, and goes on. `isAsked`
   * says that the user waits for it, as they have opened the page or asked for this try.
   */
  untilAnswered<Answer, Failure>(
    read$: Observable<Answer>,
    onFailure: (error: unknown, isAsked: boolean) => Failure,
    nextTry = (error: unknown, failures: number) => this.nextTry(error, failures),
  ): Observable<Answer | Failure> {
    let failures = 0;
    let isAsked = true;
    return defer(() => (failures ? this.again(read$, isAsked) : read$)).pipe(
      tap(() => (isAsked = false)),
      catchError((error: unknown, again$) =>
        concat(
          // A failure is told once. If a repeat that nobody has asked for is lost too, nothing has changed.
          isAsked || isRefusal(error) ? of(onFailure(error, isAsked)) : EMPTY,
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
  again<Result>(read$: Observable<Result>, isAsked: boolean): Observable<Result> {
    return defer(() => {
      this.isAwaited.update((isAwaited) => isAsked || (isAwaited && this.underWay().length > 0));
      this.underWay.update((reads) => [...reads, read$]);
      const end = () => this.underWay.update((reads) => reads.filter((other) => other !== read$));
      return read$.pipe(
        // Once the page has failed again, its user need not wait for the menu, or whatever else is still on its way.
        tap({ next: end, error: () => isAsked && this.underWay.set([]) }),
        finalize(end),
      );
    });
  }
}

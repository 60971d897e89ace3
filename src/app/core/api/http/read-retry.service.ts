import { computed, Service, signal } from '@angular/core';
import { backoffDelay } from '@core/util/streams/backoff-delay';
import { stagger } from '@core/util/streams/stagger';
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
import { isPermanentError, isTooBusy } from './http-status';

/**
 * The delay before the first background retry. If it were shorter, the "Try again" button could disappear just as the
 * user taps it.
 */
const FIRST_RETRY_DELAY_MS = 4000;

/** The first and the longest delay after a 429 or 503. */
const BUSY_DELAY_MS = 10_000;
const MAX_BUSY_DELAY_MS = 300_000;

/** After this time, spinners and the splash screen say that loading takes longer than usual. */
const SLOW_AFTER_MS = 20_000;

/**
 * Retries failed reads: with exponential backoff, on "Try again", and when the device is back online. Pages need no
 * code for it.
 */
@Service()
export class ReadRetryService {
  private readonly userRequests = new Subject<'page' | undefined>();
  private readonly pendingReads = signal<readonly Observable<unknown>[]>([]);
  /** Whether the user is waiting for the pending retries. If not, spinners don't show them. */
  private readonly isUserWaiting = signal(false);

  /** Emits when the user requests a retry or a reload, and when the device is back online. */
  readonly tryAgain$ = merge(this.userRequests, fromEvent(window, 'online').pipe(stagger())).pipe(
    map(() => undefined),
    share(),
  );

  /** Emits when the user taps a link to the page that is already open, such as in the menu. The page then reloads. */
  readonly pageReload$ = this.userRequests.pipe(filter((scope) => scope === 'page'));

  /**
   * For a loading indicator: emits `false`, then `true` after `SLOW_AFTER_MS`. A tap on "Try again" restarts this
   * delay.
   */
  readonly takesLong$ = this.tryAgain$.pipe(
    startWith(undefined),
    switchMap(() =>
      timer(SLOW_AFTER_MS).pipe(
        map(() => true),
        startWith(false),
      ),
    ),
  );

  /** The number of consecutive 429 and 503 responses, by URL. */
  readonly tooBusyCounts = new Map<string, number>();

  /** How long the last response took, to tell a slow server from a lost request. */
  lastResponseDurationMs = 0;

  readonly isTryingAgain = computed(() => this.isUserWaiting() && this.pendingReads().length > 0);

  tryAgain(scope?: 'page'): void {
    this.isUserWaiting.set(true);
    this.userRequests.next(scope);
  }

  /**
   * Emits once, when a failed read is due for a retry: `true` on "Try again" or when the device is back online, `false`
   * for a background retry with exponential backoff. Permanent errors are not retried in the background.
   */
  nextAttempt(error: unknown, failures: number, firstDelayMs = FIRST_RETRY_DELAY_MS): Observable<boolean> {
    const delayMs = isTooBusy(error)
      ? backoffDelay(failures, BUSY_DELAY_MS, MAX_BUSY_DELAY_MS)
      : backoffDelay(failures, firstDelayMs);
    const due$ = isPermanentError(error) ? NEVER : timer(delayMs).pipe(map(() => false));
    return merge(this.tryAgain$.pipe(map(() => true)), due$).pipe(take(1));
  }

  /**
   * Retries the read until it succeeds, and emits the result of `onFailure` after a failure. `isForeground` is `false`
   * if the user isn't waiting for the data, as during a background retry.
   */
  retryUntilSuccess<Result, Failure>(
    read$: Observable<Result>,
    onFailure: (error: unknown, isForeground: boolean) => Failure,
    nextAttempt = (error: unknown, failures: number) => this.nextAttempt(error, failures),
  ): Observable<Result | Failure> {
    let failures = 0;
    let isForeground = true;
    return defer(() => (failures ? this.trackRetry(read$, isForeground) : read$)).pipe(
      tap(() => (isForeground = false)),
      catchError((error: unknown, retry$) =>
        concat(
          // Reports a failed background retry only if the error is permanent. Otherwise, nothing changes for the user.
          isForeground || isPermanentError(error) ? of(onFailure(error, isForeground)) : EMPTY,
          nextAttempt(error, ++failures).pipe(
            take(1),
            switchMap((isRequested) => {
              isForeground = isRequested;
              return retry$;
            }),
          ),
        ),
      ),
    );
  }

  /** Lets spinners show the retry of a failed read. */
  trackRetry<Result>(read$: Observable<Result>, isForeground: boolean): Observable<Result> {
    return defer(() => {
      this.isUserWaiting.update((wasWaiting) => isForeground || (wasWaiting && this.pendingReads().length > 0));
      this.pendingReads.update((reads) => [...reads, read$]);
      const end = () => this.pendingReads.update((reads) => reads.filter((other) => other !== read$));
      return read$.pipe(
        // If a foreground retry fails, hides the spinner immediately, even if other retries are pending, such as the
        // menu's.
        tap({ next: end, error: () => isForeground && this.pendingReads.set([]) }),
        finalize(end),
      );
    });
  }
}

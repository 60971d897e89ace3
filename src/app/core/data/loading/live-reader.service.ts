import { inject, Injector, runInInjectionContext, Service } from '@angular/core';
import { hasStatus, isPermanentError, isTooBusy } from '@core/api/http/http-status';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { DEFAULT_FIRST_DELAY_MS } from '@core/util/streams/backoff-delay';
import { elapsedMs } from '@core/util/time/elapsed';
import {
  BehaviorSubject,
  concat,
  defer,
  EMPTY,
  filter,
  ignoreElements,
  map,
  merge,
  mergeMap,
  of,
  repeat,
  retry,
  switchMap,
  take,
  tap,
  throwError,
  timer,
  type Observable,
} from 'rxjs';
import { MissedMessagesService, type MessageGap } from './missed-messages.service';
import type { SeenIn } from './seen-in';

/** Limits how often a record reloads, because all attendees might change it simultaneously. */
const MIN_INTERVAL_MS = 500;
const JUST_READ_MS = 10_000;
/**
 * A page reloads if it was hidden for at least this long. Meanwhile, the user may have made changes on another device,
 * few of which are announced by realtime messages. And a phone that was asleep takes up to 30 seconds to detect a dead
 * connection.
 */
const LONG_HIDDEN_MS = 30_000;

export interface LiveSource<Change, Result> {
  changes$: Observable<Change>;
  /**
   * Set if a change may already contain the new data. Returns the result, which is emitted without waiting for a
   * reload. Called only after the record has loaded.
   */
  resultFromChange?: (change: Change) => Observable<Result>;
  read: () => Observable<Result>;
  /**
   * Reloads after the given `changes`. If `changes` is empty, anything may have changed. `isJustRead` is `true` if the
   * whole record was read only seconds ago, for example right before the channel was joined.
   */
  reload?: (changes: Change[], isJustRead: boolean) => Observable<Result>;
  /** Where the record is visible, which decides how soon it reloads after missed messages. By default, on a page. */
  seenIn?: () => SeenIn;
  /** The result if the record fails to load or no longer exists. */
  failure: (error: unknown) => Result;
  suppressErrorToast?: boolean;
  /**
   * Set for data that the app loads at startup, moments before it joins the realtime channel. Joining then causes no
   * reload. Otherwise, all clients would fetch everything twice.
   */
  isReadAtStart?: boolean;
  /**
   * Set if no realtime message announces the user's changes on another device. The record then reloads whenever the app
   * becomes visible.
   */
  isUnannounced?: boolean;
}

/** Loads a record and keeps it up to date, as `readLive` does for NgRx effects. */
@Service()
export class LiveReader {
  private readonly injector = inject(Injector);

  /** Reads on subscription, and reloads after changes until the subscription ends. */
  watchRecord<Change, Result>(source: LiveSource<Change, Result>): Observable<Result> {
    return defer(() => runInInjectionContext(this.injector, () => new LiveRecord(source)).watchRecord());
  }
}

/** Retries until the record is loaded, then keeps it up to date. */
class LiveRecord<Change, Result> {
  private readonly readRetry = inject(ReadRetryService);
  private readonly missedMessages = inject(MissedMessagesService);
  private readonly toasts = inject(ToastService);

  /** The changes since the last read began. `undefined` means that anything may have changed. */
  private readonly pendingChanges$ = new BehaviorSubject<Change[] | undefined>([]);
  private lastReadAt = 0;
  /**
   * The time at which the last full read began. That read includes all earlier changes, even if their messages were
   * missed.
   */
  private readonly lastFullReadAt$ = new BehaviorSubject(0);

  private readonly reloadDue$ = this.pendingChanges$.pipe(
    filter((changes) => changes?.length !== 0),
    take(1),
    switchMap(() => {
      const delayMs = MIN_INTERVAL_MS - elapsedMs(this.lastReadAt);
      return delayMs > 0 ? timer(delayMs) : of(0);
    }),
  );

  constructor(private readonly source: LiveSource<Change, Result>) {}

  watchRecord(): Observable<Result> {
    const { changes$, resultFromChange, read, failure, suppressErrorToast } = this.source;
    const containedResults$ = resultFromChange ? changes$.pipe(mergeMap(resultFromChange)) : EMPTY;
    const firstRead$ = defer(() => {
      this.startRead([]);
      return read();
    });
    const record$ = this.readRetry.retryUntilSuccess(
      concat(firstRead$, merge(this.reloads(), containedResults$, this.pageReloads())),
      (error, isForeground) => {
        if (isForeground && !suppressErrorToast) this.toasts.errorUnlessShown(error);
        return failure(error);
      },
      (error, failures) => this.nextAttempt(error, failures),
    );
    return merge(record$, merge(this.collectChanges(), this.watchGaps()).pipe(ignoreElements()));
  }

  /** Emits the result of each reload. A failed reload keeps the loaded data, unless the record no longer exists. */
  private reloads(): Observable<Result> {
    const { read, reload = read } = this.source;
    return this.reloadDue$.pipe(
      switchMap(() => {
        const changes = this.pendingChanges$.value ?? [];
        const isJustRead = this.isJustRead();
        this.startRead(changes);
        return reload(changes, isJustRead);
      }),
      retry({
        delay: (error: unknown, failures) => {
          if (hasStatus(error, 404)) return throwError(() => error);
          console.warn('The visible data could not be reloaded.', error);
          // The retry reloads everything, because `pendingChanges$` no longer has the changes of the failed reload.
          return this.nextAttempt(error, failures, DEFAULT_FIRST_DELAY_MS).pipe(tap(() => this.requestFullReload()));
        },
        resetOnSuccess: true,
      }),
      repeat(),
    );
  }

  private startRead(changes: Change[]): void {
    this.lastReadAt = Date.now();
    // A reload for known changes doesn't count as a full read, because it may fetch only these changes.
    if (changes.length === 0) this.lastFullReadAt$.next(this.lastReadAt);
    this.pendingChanges$.next([]);
  }

  /**
   * Emits when a failed read is due for a retry: `true` if the user is waiting for it. A further change of the record
   * triggers the retry earlier, unless the server is too busy.
   */
  private nextAttempt(error: unknown, failures: number, firstDelayMs?: number): Observable<boolean> {
    const nextAttempt$ = this.readRetry.nextAttempt(error, failures, firstDelayMs);
    if (isTooBusy(error)) return nextAttempt$;
    // Clears the pending changes, because the background retry reloads everything. But after a permanent error, there
    // is no background retry, so pending changes must trigger the next attempt.
    if (!isPermanentError(error)) this.pendingChanges$.next([]);
    return merge(nextAttempt$, this.reloadDue$.pipe(map(() => false)));
  }

  private collectChanges(): Observable<unknown> {
    return this.source.changes$.pipe(
      tap((change) => this.pendingChanges$.next(this.pendingChanges$.value && [...this.pendingChanges$.value, change])),
    );
  }

  private watchGaps(): Observable<unknown> {
    const { seenIn = () => 'page' } = this.source;
    return this.lastFullReadAt$.pipe(
      switchMap(() => this.missedMessages.whenReloadDue(seenIn, (gap) => this.needsReload(gap))),
      tap(() => this.pendingChanges$.next(undefined)),
    );
  }

  private needsReload({ isFirstJoin, hiddenMs }: MessageGap): boolean {
    const { isReadAtStart, isUnannounced } = this.source;
    if (hiddenMs !== undefined) return isUnannounced || hiddenMs >= LONG_HIDDEN_MS;
    // Skips the reload if the record was read only seconds before the channel was joined: at startup, or when the phone
    // woke.
    return !((isUnannounced || (isReadAtStart && isFirstJoin)) && this.isJustRead());
  }

  private pageReloads(): Observable<never> {
    const { seenIn = () => 'page' } = this.source;
    return this.readRetry.pageReload$.pipe(
      filter(() => seenIn() === 'page'),
      tap(() => this.requestFullReload()),
      ignoreElements(),
    );
  }

  private requestFullReload(): void {
    this.lastReadAt = 0;
    this.lastFullReadAt$.next(0);
    this.pendingChanges$.next(undefined);
  }

  private isJustRead(): boolean {
    return elapsedMs(this.lastFullReadAt$.value) < JUST_READ_MS;
  }
}

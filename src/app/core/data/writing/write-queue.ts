import { inject, untracked } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { Actions, ofType } from '@ngrx/effects';
import {
  concat,
  defer,
  EMPTY,
  filter,
  merge,
  mergeMap,
  ReplaySubject,
  Subject,
  takeUntil,
  timer,
  toArray,
  type Observable,
} from 'rxjs';

/** Limits how long a read waits for writes, so that a hanging write doesn't leave a page without its data. */
const MAX_READ_DELAY_MS = 10_000;

export interface WriteRules {
  /**
   * What happens to a write while another write of the same record is pending. By default, the second write counts as a
   * double tap and is dropped. With `true`, it waits. With "if changed", it waits, unless it equals the previous write.
   */
  enqueue?: boolean | 'if changed';
  /** A string replaces the message of the error toast. A function is called instead of showing the toast. */
  reportFailure?: string | ((error: unknown) => void);
  /** Set if the failure is shown in another way. */
  suppressErrorToast?: boolean;
  /**
   * Lets the user resend after 30 seconds without a response. From then on, the write no longer delays other writes. A
   * late response still counts. But with `enqueue`, it is ignored if the user has sent a different write of the same
   * record in the meantime.
   */
  canResend?: boolean;
}

interface Write<Result> extends WriteRules {
  /** Identifies the record that is changed. Writes of different records are sent in parallel. */
  record: unknown;
  /**
   * The action that identifies the write in `PendingActions`. It need not be dispatched. If `enqueue` is "if changed",
   * a write is dropped if its operation equals that of the previous write.
   */
  operation?: object;
  /**
   * Called when the previous write of the record has settled, so that it can use that write's result. The observable
   * must complete.
   */
  send: () => Observable<Result>;
}

interface PendingWrite extends WriteRules {
  operation: object;
  /** Completes when the write has succeeded or failed. */
  settled$: Observable<never>;
}

/**
 * Sends changes to the server. A request that was sent is never cancelled, a failure is reported, and writes that are
 * still waiting when the login ends are dropped. Create a queue in an injection context. If several places change the
 * same records, share one queue through a service.
 */
export class WriteQueue {
  private readonly loginEnded$ = inject<Actions>(Actions).pipe(ofType(...LOGIN_ENDED));
  private readonly toasts = inject(ToastService);
  protected readonly pendingActions = inject(PendingActions);
  /** The newest unfinished write of each record. */
  private readonly lastWrites = new Map<unknown, PendingWrite>();
  /**
   * Emits a write that may overtake an earlier write to the same record. If the two differ, a late response to the
   * earlier write is ignored.
   */
  private readonly overtakingWrites$ = new Subject<{ record: unknown; operation: object }>();
  /** The number of writes that have succeeded. */
  private storedCount = 0;

  /**
   * Sends the write immediately or, with `enqueue`, after the previous write of the record. Needs no subscriber.
   * Completes without a value if the write is dropped.
   */
  send<Result>({
    record,
    operation = {},
    send,
    enqueue,
    reportFailure,
    suppressErrorToast,
    canResend,
  }: Write<Result>): Observable<Result> {
    const lastWrite = this.lastWrites.get(record);
    const isTimedOut = lastWrite?.canResend && !untracked(this.pendingActions.operations).includes(lastWrite.operation);
    const previous = isTimedOut ? undefined : lastWrite;
    if (previous && (!enqueue || (enqueue === 'if changed' && isDeepEqual(previous.operation, operation))))
      return EMPTY;

    if (enqueue && !previous) this.overtakingWrites$.next({ record, operation });

    const overtaken$ = this.overtakingWrites$.pipe(
      filter((newer) => newer.record === record && !isDeepEqual(newer.operation, operation)),
    );
    const settled$ = new ReplaySubject<never>();
    const response$ = new ReplaySubject<Result>();
    const write: PendingWrite = { operation, settled$, canResend };
    this.lastWrites.set(record, write);
    const removeWrite = () => {
      if (this.lastWrites.get(record) === write) this.lastWrites.delete(record);
    };

    this.pendingActions
      .track(operation, concat(previous?.settled$ ?? EMPTY, defer(send)), canResend)
      .pipe(toArray(), takeUntil(merge(this.loginEnded$, overtaken$)))
      .subscribe({
        next: (results) => {
          removeWrite();
          this.storedCount++;
          results.forEach((result) => response$.next(result));
          settled$.complete();
        },
        error: (error: unknown) => {
          removeWrite();
          if (!suppressErrorToast) {
            if (typeof reportFailure === 'function') reportFailure(error);
            else this.toasts.errorUnlessShown(error, reportFailure);
          }
          response$.error(error);
          settled$.complete();
        },
        // If the write is dropped, such as when the login ends, only `complete` is called. It doesn't complete
        // `settled$`, because that would send the writes that wait for this write, for example with the next user's
        // credentials.
        complete: () => {
          removeWrite();
          response$.complete();
        },
      });
    return response$;
  }

  /** Delays a read until the pending writes have settled, because the read could otherwise return the old data. */
  afterPendingWrites<Result>(request$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const writes$ = concat(...[...this.lastWrites.values()].map(({ settled$ }) => settled$));
      return concat(writes$.pipe(takeUntil(timer(MAX_READ_DELAY_MS))), request$);
    });
  }

  /** Repeats a read if a write succeeds during the read, because the response may still hold the old data. */
  readUpToDate<Result>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const { storedCount } = this;
      return read$.pipe(
        toArray(),
        mergeMap((results) => (this.storedCount === storedCount ? results : this.readUpToDate(read$))),
      );
    });
  }
}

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

/** How long a read waits for writes: one that hangs must not leave a page without its data. */
const READ_PATIENCE_MS = 10_000;

export interface WriteRules {
  /**
   * What happens to a write while another of the same record is on its way. Without it, that counts as a double tap
   * and is dropped. With `true` it waits its turn, and with "if changed" it does so unless it equals the one before.
   */
  enqueue?: boolean | 'if changed';
  /** How a failure is told: another text for the error toast, or another way. */
  reportFailure?: string | ((error: unknown) => void);
  /** No error toast: the failure has a path of its own. */
  suppressErrorToast?: boolean;
  /**
   * Its user may send it again after half a minute without an answer. From then on it holds up no other, and still counts if
   * it is answered. With `enqueue`, it is dropped if another is sent: of two answers, the old one must not win.
   */
  canResend?: boolean;
}

interface Write<Result> extends WriteRules {
  /** What is being changed. Writes of different records go out side by side. */
  record: unknown;
  /**
   * What is done: an action, by which `PendingActions` knows the write. It need not be dispatched. "If changed" drops a write
   * whose operation equals that of the one before.
   */
  operation?: object;
  /** Called when the write's turn has come, so that it can start from what the one before has left. It must end. */
  send: () => Observable<Result>;
}

interface PendingWrite extends WriteRules {
  operation: object;
  /** Completes once the write has succeeded or failed. */
  through$: Observable<never>;
}

/**
 * Sends changes to the server by the rules that hold for all of them: what was sent is never abandoned, a failure is
 * told, and what still waits when the login ends is dropped. Create one in an injection context; make it a service
 * where several places change the same records.
 */
export class WriteQueue {
  private readonly loginEnded$ = inject<Actions>(Actions).pipe(ofType(...LOGIN_ENDED));
  private readonly toasts = inject(ToastService);
  protected readonly pendingActions = inject(PendingActions);
  /** By record: the last write that is on its way or waits. */
  private readonly last = new Map<unknown, PendingWrite>();
  /** Emits what is sent although others of its record are still without an answer. */
  private readonly overtakes$ = new Subject<{ record: unknown; operation: object }>();
  /** How many writes the server has taken. */
  private stored = 0;

  /** Starts at once, whether or not the answer is followed. Ends without one if the write is dropped. */
  send<Result>({
    record,
    operation = {},
    send,
    enqueue,
    reportFailure,
    suppressErrorToast,
    canResend,
  }: Write<Result>): Observable<Result> {
    const last = this.last.get(record);
    const isGivenUp = last?.canResend && !untracked(this.pendingActions.operations).includes(last.operation);
    const before = isGivenUp ? undefined : last;
    if (before && (!enqueue || (enqueue === 'if changed' && isDeepEqual(before.operation, operation)))) return EMPTY;

    if (enqueue && !before) this.overtakes$.next({ record, operation });

    const overtaken$ = this.overtakes$.pipe(
      filter((newer) => newer.record === record && !isDeepEqual(newer.operation, operation)),
    );
    const through$ = new ReplaySubject<never>();
    const answer$ = new ReplaySubject<Result>();
    const write: PendingWrite = { operation, through$, canResend };
    this.last.set(record, write);
    const settle = () => {
      if (this.last.get(record) === write) this.last.delete(record);
    };

    this.pendingActions
      .track(operation, concat(before?.through$ ?? EMPTY, defer(send)), canResend)
      .pipe(toArray(), takeUntil(merge(this.loginEnded$, overtaken$)))
      .subscribe({
        next: (results) => {
          settle();
          this.stored++;
          results.forEach((result) => answer$.next(result));
          through$.complete();
        },
        error: (error: unknown) => {
          settle();
          if (!suppressErrorToast) {
            if (typeof reportFailure === 'function') reportFailure(error);
            else this.toasts.errorUnlessAnnounced(error, reportFailure);
          }
          answer$.error(error);
          through$.complete();
        },
        // When the write is dropped, as at the login's end, only this is called. `through$` then never completes, so that
        // whatever waits for this write is not sent either, such as for the next user.
        complete: () => {
          settle();
          answer$.complete();
        },
      });
    return answer$;
  }

  /** Holds a request back while writes are under way. A read would bring what they are about to replace. */
  afterPendingWrites<Result>(request$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const writes$ = concat(...[...this.last.values()].map(({ through$ }) => through$));
      return concat(writes$.pipe(takeUntil(timer(READ_PATIENCE_MS))), request$);
    });
  }

  /** Reads again if a write has been stored meanwhile: an answer that left before would take it away from the screen. */
  readUpToDate<Result>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const { stored } = this;
      return read$.pipe(
        toArray(),
        mergeMap((results) => (this.stored === stored ? results : this.readUpToDate(read$))),
      );
    });
  }
}

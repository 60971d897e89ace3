import { Service } from '@angular/core';
import {
  defer,
  exhaustMap,
  filter,
  merge,
  NEVER,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  timeout,
  timer,
  type Observable,
} from 'rxjs';
import { tryFindStored, isOutcomeUnknown, sendOrFind } from './send-or-find';

/** The delay before checking whether a message was stored. Short, because the next message waits for the result. */
const FIRST_CHECK_DELAY_MS = 10_000;
const CHECK_INTERVAL_MS = 30_000;
/** After this time, the request counts as failed, unless a last check finds the stored message. */
const RESPONSE_TIMEOUT_MS = 60_000;

const isFound = <Stored>(stored: Stored | undefined): stored is Stored => stored !== undefined;

/**
 * Sends messages, comments, questions and posts, which are all called messages here. If no response comes, checks
 * whether the server has stored the message.
 */
@Service()
export class ReliableSender {
  /** The ids of messages whose request has failed, but which the server may still have stored. */
  private readonly uncertainIds = new Set<string>();

  /**
   * Emits the stored record. To resend a message, call this again with the same id. The message is then sent only if
   * the server hasn't stored it after all.
   */
  send<Stored>(id: string, send$: Observable<Stored>, findStored$: Observable<Stored | undefined>): Observable<Stored> {
    // `send$` stays subscribed during the last check, because its response may still arrive first.
    const timeout$ = NEVER.pipe(timeout(RESPONSE_TIMEOUT_MS));
    const send = () => merge(sendOrFind(send$, findStored$), sendOrFind(timeout$, findStored$));
    return defer(() => {
      const earlierCopy$ = this.uncertainIds.has(id) ? tryFindStored(findStored$) : of(undefined);
      const response$ = earlierCopy$.pipe(
        switchMap((earlierCopy) => (isFound(earlierCopy) ? of(earlierCopy) : send())),
      );
      const checks$ = timer(FIRST_CHECK_DELAY_MS, CHECK_INTERVAL_MS).pipe(
        exhaustMap(() => tryFindStored(findStored$)),
        // After the timeout, `sendOrFind` does the last check.
        takeUntil(timer(RESPONSE_TIMEOUT_MS)),
      );
      return merge(response$, checks$.pipe(filter(isFound))).pipe(take(1));
    }).pipe(
      tap({
        next: () => this.uncertainIds.delete(id),
        error: (error: unknown) => (isOutcomeUnknown(error) ? this.uncertainIds.add(id) : this.uncertainIds.delete(id)),
      }),
    );
  }
}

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

/** What is written next waits until it is known what has become of this. */
const LOOK_AFTER_MS = 10_000;
const LOOK_AGAIN_MS = 30_000;
/** A request that is open for longer counts as lost, once the server has been asked a last time. */
const LOST_AFTER_MS = 60_000;

const isFound = <Stored>(stored: Stored | undefined): stored is Stored => stored !== undefined;

/** Sends texts such as messages. If no response comes, checks on the server whether the text has been stored. */
@Service()
export class ReliableSender {
  /** The ids of texts that have failed, although the server may have stored them. */
  private readonly doubtful = new Set<string>();

  /** Emits the stored record. Resend a text with the same id: it is sent only if the server hasn't stored it since. */
  send<Stored>(id: string, send$: Observable<Stored>, findStored$: Observable<Stored | undefined>): Observable<Stored> {
    // Where all answers take long, this one may come before that of the last look.
    const silence$ = NEVER.pipe(timeout(LOST_AFTER_MS));
    const send = () => merge(sendOrFind(send$, findStored$), sendOrFind(silence$, findStored$));
    return defer(() => {
      const earlier$ = this.doubtful.has(id) ? tryFindStored(findStored$) : of(undefined);
      const answer$ = earlier$.pipe(switchMap((earlier) => (isFound(earlier) ? of(earlier) : send())));
      const look$ = timer(LOOK_AFTER_MS, LOOK_AGAIN_MS).pipe(
        exhaustMap(() => tryFindStored(findStored$)),
        // Then `sendOrFind` looks.
        takeUntil(timer(LOST_AFTER_MS)),
      );
      return merge(answer$, look$.pipe(filter(isFound))).pipe(take(1));
    }).pipe(
      tap({
        next: () => this.doubtful.delete(id),
        error: (error: unknown) => (isOutcomeUnknown(error) ? this.doubtful.add(id) : this.doubtful.delete(id)),
      }),
    );
  }
}

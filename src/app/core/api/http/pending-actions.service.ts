import { Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ActionCreator } from '@ngrx/store';
import { BehaviorSubject, defer, filter, finalize, map, race, take, timer, type Observable } from 'rxjs';

/** After this time without a response, an action's button works again, so that the user can retry. */
const BUTTON_TIMEOUT_MS = 30_000;
/** Limits how long `settled$` waits, so that a hanging request doesn't keep the user on the page. */
const SETTLE_TIMEOUT_MS = 10_000;

/**
 * Tracks the actions that are waiting for a response. Requests have no timeout, so let the button show that its action
 * is pending: `[pvBusy]="pendingActions.has(actions.emailNotes)"`.
 */
@Service()
export class PendingActions {
  private readonly operations$ = new BehaviorSubject<readonly object[]>([]);
  /** The pending actions, oldest first. */
  readonly operations = toSignal(this.operations$, { requireSync: true });

  /**
   * Emits when no action is pending, or after a timeout. Wait for this before you open another event or reload the app,
   * because an action may still have to send requests with the current user's credentials.
   */
  readonly settled$: Observable<void> = race(
    this.operations$.pipe(filter(({ length }) => length === 0)),
    timer(SETTLE_TIMEOUT_MS),
  ).pipe(
    take(1),
    map(() => undefined),
  );

  /**
   * Whether an action is pending. If several records have the same button, pass the action's properties that identify
   * the record.
   */
  has<Trigger extends ActionCreator>({ type }: Trigger, properties: Partial<ReturnType<Trigger>> = {}): boolean {
    const expected = Object.entries({ type, ...properties });
    return this.operations().some((operation) =>
      expected.every(([name, value]) => Reflect.get(operation, name) === value),
    );
  }

  track<Result>(operation: object, response$: Observable<Result>, canResend = false): Observable<Result> {
    return defer(() => {
      const release = () => this.operations$.next(this.operations$.value.filter((other) => other !== operation));
      this.operations$.next([...this.operations$.value, operation]);
      if (canResend) setTimeout(release, BUTTON_TIMEOUT_MS);
      return response$.pipe(finalize(release));
    });
  }
}

import { inject } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { Actions, ofType } from '@ngrx/effects';
import type { Action, ActionCreator } from '@ngrx/store';
import { catchError, EMPTY, mergeMap, of, type Observable } from 'rxjs';
import { WriteQueue, type WriteRules } from './write-queue';

interface Write<Trigger extends ActionCreator> extends WriteRules {
  on: readonly Trigger[];
  /** Identifies the record that is changed. By default, all writes of the effect count as writes of one record. */
  key?: (action: ReturnType<Trigger>) => unknown;
  /** The request, mapped to its success action. */
  send: (action: ReturnType<Trigger>, appName: string) => Observable<Action>;
  failure?: (props: { error: unknown }, action: ReturnType<Trigger>) => Action;
  /** Set if other effects change the same records. */
  queue?: WriteQueue;
}

/**
 * The body of an effect that sends a change: `createEffect(() => write({ … }))`. A request that was sent is never
 * cancelled. While it is pending, a second write of the same record is dropped, unless `enqueue` is set. A failure
 * shows an error toast, unless the HTTP layer has reported it. Once the login has ended, waiting writes are dropped,
 * and responses are ignored.
 */
export function write<Trigger extends ActionCreator>(options: Write<Trigger>): Observable<Action> {
  const { on, key, canResend, send, failure, queue = new WriteQueue(), ...rules } = options;
  const appName = injectAppName();
  return inject<Actions>(Actions).pipe(
    ofType(...on),
    mergeMap((action: ReturnType<Trigger>) => {
      const response$ = queue.send({
        ...rules,
        // If the user can resend, each write without a `key` counts as a record of its own.
        record: canResend && !key ? action : key?.(action),
        operation: action,
        canResend,
        send: () => send(action, appName()),
      });
      return response$.pipe(catchError((error: unknown) => (failure ? of(failure({ error }, action)) : EMPTY)));
    }),
  );
}

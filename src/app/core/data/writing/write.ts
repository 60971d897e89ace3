import { inject } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { Actions, ofType } from '@ngrx/effects';
import type { Action, ActionCreator } from '@ngrx/store';
import { catchError, EMPTY, mergeMap, of, type Observable } from 'rxjs';
import { WriteQueue, type WriteRules } from './write-queue';

interface Write<Trigger extends ActionCreator> extends WriteRules {
  on: readonly Trigger[];
  /** Names the record that is changed. Without it, the effect's writes all count as writes of one. */
  key?: (action: ReturnType<Trigger>) => unknown;
  /** The request, mapped to its success action. */
  send: (action: ReturnType<Trigger>, appName: string) => Observable<Action>;
  failure?: (props: { error: unknown }, action: ReturnType<Trigger>) => Action;
  /** For records that other effects change too. */
  queue?: WriteQueue;
}

/**
 * The body of an effect that sends a change: `createEffect(() => write({ … }))`. What was sent is never abandoned. A
 * second write of the same record is dropped while the first is on its way, unless it may wait its turn. A failure is
 * told to the user, unless the HTTP layer has done so. Nothing goes out or comes back once the login has ended.
 */
export function write<Trigger extends ActionCreator>(options: Write<Trigger>): Observable<Action> {
  const { on, key, canResend, send, failure, queue = new WriteQueue(), ...rules } = options;
  const appName = injectAppName();
  return inject<Actions>(Actions).pipe(
    ofType(...on),
    mergeMap((action: ReturnType<Trigger>) => {
      const answer$ = queue.send({
        ...rules,
        // Without a record's name, each that may be sent again counts by itself.
        record: canResend && !key ? action : key?.(action),
        operation: action,
        canResend,
        send: () => send(action, appName()),
      });
      return answer$.pipe(catchError((error: unknown) => (failure ? of(failure({ error }, action)) : EMPTY)));
    }),
  );
}

import { inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { ActionCreator } from '@ngrx/store';
import { tap } from 'rxjs';

/** Creates an effect that calls `act` with each action of the given types, and dispatches nothing. */
export function createSideEffect<Trigger extends ActionCreator>(
  on: readonly Trigger[],
  act: (action: ReturnType<Trigger>) => unknown,
) {
  const actions$ = inject<Actions>(Actions);
  return createEffect(
    () =>
      actions$.pipe(
        ofType(...on),
        tap((action: ReturnType<Trigger>) => act(action)),
      ),
    { dispatch: false },
  );
}

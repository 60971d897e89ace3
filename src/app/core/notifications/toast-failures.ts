import { inject } from '@angular/core';
import { Actions, createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { filter, tap } from 'rxjs';
import { ToastService } from './toast.service';

type Failure = Action & ((props: never) => { error: unknown });

/** An effect that tells the user of these failed writes, unless the HTTP layer already has. Reads use `readLatest`. */
export function toastFailures(...failures: Failure[]) {
  const actions$ = inject<Actions<Action & { error: unknown }>>(Actions);
  const toast = inject(ToastService);
  return createEffect(
    () =>
      actions$.pipe(
        filter(({ type }) => failures.some((failure) => failure.type === type)),
        tap(({ error }) => toast.errorUnlessAnnounced(error)),
      ),
    { dispatch: false },
  );
}

import { inject } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ToastService } from '@core/notifications/toast.service';
import type { Action } from '@ngrx/store';
import { catchError, of, pipe, takeUntil, type OperatorFunction } from 'rxjs';

/**
 * Gives the ending of every write of a note: a failure is told and becomes its action, and an answer that comes
 * after the login has ended is dropped, since the notes are no longer the user's.
 */
export function injectWriteEnding() {
  const { loginEnded$ } = inject(AuthenticationFacadeService);
  const toastService = inject(ToastService);

  return (failure: (props: { error: unknown }) => Action, message?: string): OperatorFunction<Action, Action> =>
    pipe(
      catchError((error: unknown) => {
        toastService.errorUnlessAnnounced(error, message);
        return of(failure({ error }));
      }),
      takeUntil(loginEnded$),
    );
}

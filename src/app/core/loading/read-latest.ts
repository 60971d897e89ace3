import { inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import type { Action, ActionCreator } from '@ngrx/store';
import { catchError, defer, of, switchMap, takeUntil, type Observable } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { ToastService } from '../notifications/toast.service';

interface Read<Trigger extends ActionCreator> {
  on: readonly Trigger[];
  /** What abandons the request: "Leave Page" at the least. */
  until: readonly ActionCreator[];
  /** The request, mapped to its success action. */
  read: (action: ReturnType<Trigger>, appName: string) => Observable<Action>;
  failure: (props: { error: unknown }) => Action;
  /** No error toast: the failure has a path of its own, or the user did not ask for the data. */
  quiet?: boolean;
}

/**
 * The body of an effect that reads: `createEffect(() => readLatest({ … }))`. The newest trigger wins,
 * a failure is told to the user unless the HTTP layer has spoken, and the effect lives on after it.
 */
export function readLatest<Trigger extends ActionCreator>({
  on,
  until,
  read,
  failure,
  quiet,
}: Read<Trigger>): Observable<Action> {
  const actions$ = inject<Actions>(Actions);
  const toastService = inject(ToastService);
  const appName = injectAppName();

  return actions$.pipe(
    ofType(...on),
    switchMap((action) =>
      defer(() => read(action, appName())).pipe(
        catchError((error: unknown) => {
          if (!quiet) toastService.errorUnlessAnnounced(error);
          return of(failure({ error }));
        }),
        takeUntil(actions$.pipe(ofType(...until))),
      ),
    ),
  );
}

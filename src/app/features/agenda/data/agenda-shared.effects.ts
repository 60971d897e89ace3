import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ToastService } from '@core/notifications/toast.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { distinctUntilChanged, filter, map, tap } from 'rxjs';
import { AgendaActions, AgendaScheduleApiActions } from './agenda.actions';

@Injectable()
export class AgendaSharedEffects {
  private readonly actions$ = inject(Actions);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly toast = inject(ToastService);

  readonly followPerson$ = createEffect(() =>
    this.authentication.getAuthenticatedPerson().pipe(
      map((person) => person?.personal_agenda),
      // A change to another field brings the list as it was last fetched, which would undo the toggles since.
      distinctUntilChanged(),
      map((personalAgenda = []) => AgendaActions.fetchPersonalAgendaSuccess({ personalAgenda })),
    ),
  );

  readonly toggledToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaScheduleApiActions.toggleScheduleSuccess),
        tap(({ attending }) => this.toast.success(attending ? 'AGENDA_TOAST_ADDED' : 'AGENDA_TOAST_REMOVED')),
      ),
    { dispatch: false },
  );

  readonly failureToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaScheduleApiActions.toggleScheduleFailure),
        filter(({ error }) => !!error),
        tap(({ error }) => this.toast.errorUnlessAnnounced(error)),
      ),
    { dispatch: false },
  );
}

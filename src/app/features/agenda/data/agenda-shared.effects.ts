import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { createEffect } from '@ngrx/effects';
import { distinctUntilChanged, map } from 'rxjs';
import { AgendaActions } from './agenda.actions';

@Injectable()
export class AgendaSharedEffects {
  private readonly authentication = inject(AuthenticationFacadeService);

  readonly followPerson$ = createEffect(() =>
    this.authentication.getAuthenticatedPerson().pipe(
      map((person) => person?.personal_agenda),
      // A change to another field brings the list as it was last fetched, which would undo the toggles since.
      distinctUntilChanged(),
      map((personalAgenda = []) => AgendaActions.fetchPersonalAgendaSuccess({ personalAgenda })),
    ),
  );
}

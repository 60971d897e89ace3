import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readLatest } from '@core/data/loading/read-latest';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, map, switchMap, takeUntil } from 'rxjs';
import { PeopleApiService } from './people-api.service';
import { PeopleApiActions, PeopleVisibilityActions } from './people.actions';

@Injectable()
export class PeopleVisibilityEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(PeopleApiService);
  private readonly authentication = inject(AuthenticationFacadeService);

  /** Dispatches `gainAccess` each time the user gains access to the current event. */
  readonly followAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      switchMap(() =>
        this.authentication
          .hasAppAccess()
          .pipe(filter(Boolean), takeUntil(this.actions$.pipe(ofType(AppCoreActions.initialiseApp)))),
      ),
      map(() => PeopleVisibilityActions.gainAccess()),
    ),
  );

  readonly fetchVisibility$ = createEffect(() =>
    readLatest({
      on: [PeopleVisibilityActions.gainAccess],
      outlivesLogin: true,
      read: (_, appName) =>
        this.api
          .getVisibility(appName)
          .pipe(map((peopleVisibility) => PeopleApiActions.fetchVisibilitySuccess({ peopleVisibility }))),
      failure: PeopleApiActions.fetchVisibilityFailure,
      suppressErrorToast: true,
    }),
  );
}

import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, filter, map, of, switchMap, takeUntil } from 'rxjs';
import { PeopleApiService } from './people-api.service';
import { PeopleApiActions } from './people.actions';

@Injectable()
export class PeopleVisibilityEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(PeopleApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly appName = injectAppName();

  /** Each time the user gains access to the open event. */
  readonly fetchVisibility$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      switchMap(() =>
        this.authentication.hasAppAccess().pipe(
          filter(Boolean),
          switchMap(() => this.fetch()),
          takeUntil(this.actions$.pipe(ofType(AppCoreActions.initialiseApp))),
        ),
      ),
    ),
  );

  private fetch() {
    return this.api.getVisibility(this.appName()).pipe(
      map((peopleVisibility) => PeopleApiActions.fetchVisibilitySuccess({ peopleVisibility })),
      catchError((error: unknown) => of(PeopleApiActions.fetchVisibilityFailure({ error }))),
    );
  }
}

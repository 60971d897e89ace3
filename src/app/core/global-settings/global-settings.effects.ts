import { inject, Injectable } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, filter, map, of, switchMap, takeUntil } from 'rxjs';
import { AppCoreActions } from '../app-core/app-core.actions';
import { injectAppName } from '../app-core/current-app-name';
import { AuthenticationFacadeService } from '../authentication/authentication-facade.service';
import { GlobalSettingsActions } from './global-settings.actions';
import { MeetingConfigApiService } from './meeting-config-api.service';

@Injectable()
export class GlobalSettingsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MeetingConfigApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);

  readonly fetchMeetingBookingConfig$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      switchMap(() =>
        this.authentication.getAuthenticatedPerson().pipe(
          filter((person) => !!person?.meeting_booking_enabled),
          switchMap(() =>
            this.api.getMeetingBookingConfig(this.appName()).pipe(
              map((config) => GlobalSettingsActions.fetchMeetingConfigSuccess({ config })),
              catchError(() => of(GlobalSettingsActions.fetchMeetingConfigFailure())),
            ),
          ),
          takeUntil(this.actions$.pipe(ofType(AppCoreActions.initialiseApp))),
        ),
      ),
    ),
  );
}

import { inject, Injectable } from '@angular/core';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map } from 'rxjs';
import { AppCoreActions } from '../app-core/app-core.actions';
import { AuthenticationApiActions } from '../authentication/authentication.actions';
import { AuthenticationSelectors } from '../authentication/authentication.selectors';
import { readEach } from '../loading/read-latest';
import { GlobalSettingsActions } from './global-settings.actions';
import { MeetingConfigApiService } from './meeting-config-api.service';

@Injectable()
export class GlobalSettingsEffects {
  private readonly api = inject(MeetingConfigApiService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly fetchMeetingBookingConfig$ = createEffect(() =>
    readEach({
      on: [
        AppCoreActions.initialiseAppSuccess,
        AuthenticationApiActions.getAuthenticatedPersonSuccess,
        AuthenticationApiActions.refreshAuthenticatedPersonSuccess,
        GlobalSettingsActions.fetchMeetingConfig,
      ],
      key: () => 'one for all',
      read: (_, appName) =>
        this.person()?.meeting_booking_enabled
          ? this.api
              .getMeetingBookingConfig(appName)
              .pipe(map((config) => GlobalSettingsActions.fetchMeetingConfigSuccess({ config })))
          : EMPTY,
      failure: GlobalSettingsActions.fetchMeetingConfigFailure,
      quiet: true,
      outlivesLogin: true,
    }),
  );
}

import { inject, Injectable } from '@angular/core';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map } from 'rxjs';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import { AppCoreActions } from '../app-core/app-core.actions';
import { AuthenticationApiActions } from '../authentication/authentication.actions';
import { AuthenticationSelectors } from '../authentication/authentication.selectors';
import { readEach } from '../loading/read-latest';
import { GlobalSettingsActions } from './global-settings.actions';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

@Injectable()
export class GlobalSettingsEffects {
  private readonly api = inject(ApiClient);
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
              .get<MeetingBookingConfig>(appName, apiPath`/mbookings/integration/`)
              .pipe(map((config) => GlobalSettingsActions.fetchMeetingConfigSuccess({ config })))
          : EMPTY,
      failure: GlobalSettingsActions.fetchMeetingConfigFailure,
      quiet: true,
      outlivesLogin: true,
    }),
  );
}

import { inject, Injectable } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { AppCoreActions } from '@core/app/app-core.actions';
import { GlobalSettingsActions } from '@core/app/global-settings/global-settings.actions';
import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readEach } from '@core/data/loading/read-latest';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map } from 'rxjs';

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
      suppressErrorToast: true,
      outlivesLogin: true,
    }),
  );
}

import { AppCoreActions } from '@core/app/app-core.actions';
import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it } from 'vitest';
import { provideGlobalSettings } from './global-settings.providers';

it('fetches the meeting rules for a person who may book meetings, and keeps them until the next event', () => {
  const { respond, dispatch, read, respondWithError, requests, toasts } = setUpStore(provideGlobalSettings());
  const loadPerson = (meeting_booking_enabled: boolean) =>
    dispatch(
      AuthenticationApiActions.refreshAuthenticatedPersonSuccess({
        authenticatedPerson: { id: 1, meeting_booking_enabled } as AuthenticatedPerson,
      }),
    );

  dispatch(AppCoreActions.initialiseAppSuccess());
  loadPerson(false);
  expect(requests('/mbookings/')).toEqual([]);

  loadPerson(true);
  loadPerson(true);
  respond('/mbookings/integration/', { meeting_end: '00:00:00' });
  loadPerson(true);
  respondWithError('/mbookings/integration/');

  expect(read(globalSettingsFeature.selectMeetingBookingConfig)).toEqual({ meeting_end: '00:00:00' });
  expect(toasts()).toEqual([]);

  dispatch(AppCoreActions.initialiseApp({ appName: 'next' }));
  expect(read(globalSettingsFeature.selectMeetingBookingConfig)).toBeUndefined();
});

import { createFeature, createReducer, on } from '@ngrx/store';
import { GlobalSettingsActions } from './global-settings.actions';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

interface GlobalSettingsState {
  /** Outlives a logout and a change of event; only the next answer replaces it. */
  meetingBookingConfig: MeetingBookingConfig | undefined;
}

export const globalSettingsFeature = createFeature({
  name: 'globalSettings',
  reducer: createReducer<GlobalSettingsState>(
    { meetingBookingConfig: undefined },
    on(GlobalSettingsActions.fetchMeetingConfigSuccess, (_, { config }) => ({ meetingBookingConfig: config })),
  ),
});

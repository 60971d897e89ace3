import { createFeature, createReducer, on } from '@ngrx/store';
import { AppCoreActions } from '../app-core.actions';
import { GlobalSettingsActions } from './global-settings.actions';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

interface GlobalSettingsState {
  /** Outlives a logout, but not a change of event. */
  meetingBookingConfig: MeetingBookingConfig | undefined;
}

const initialState: GlobalSettingsState = { meetingBookingConfig: undefined };

export const globalSettingsFeature = createFeature({
  name: 'globalSettings',
  reducer: createReducer(
    initialState,
    // Or the next event's meetings would be planned by the rules of this one, until its own arrive.
    on(AppCoreActions.initialiseApp, () => initialState),
    on(GlobalSettingsActions.fetchMeetingConfigSuccess, (_, { config }) => ({ meetingBookingConfig: config })),
  ),
});

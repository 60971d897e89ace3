import { createFeature, createReducer, on } from '@ngrx/store';
import { AppCoreActions } from '../app-core.actions';
import { GlobalSettingsActions } from './global-settings.actions';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

interface GlobalSettingsState {
  /** Kept after a logout, but not when another event opens. */
  meetingBookingConfig: MeetingBookingConfig | undefined;
}

const initialState: GlobalSettingsState = { meetingBookingConfig: undefined };

export const globalSettingsFeature = createFeature({
  name: 'globalSettings',
  reducer: createReducer(
    initialState,
    // Removes this event's rules for booking meetings when another event opens. Otherwise, the other event would use
    // them until its own rules have loaded.
    on(AppCoreActions.initialiseApp, () => initialState),
    on(GlobalSettingsActions.fetchMeetingConfigSuccess, (_, { config }) => ({ meetingBookingConfig: config })),
  ),
});

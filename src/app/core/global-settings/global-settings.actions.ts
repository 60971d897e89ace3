import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

export const GlobalSettingsActions = createActionGroup({
  source: 'Global Settings',
  events: {
    'Fetch meeting config success': props<{ config: MeetingBookingConfig }>(),
    'Fetch meeting config failure': emptyProps(),
  },
});

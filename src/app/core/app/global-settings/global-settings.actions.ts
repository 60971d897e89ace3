import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

export const GlobalSettingsActions = createActionGroup({
  source: 'Global Settings',
  events: {
    /** Dispatch this before using the rules for booking meetings. */
    'Fetch meeting config': emptyProps(),
    'Fetch meeting config success': props<{ config: MeetingBookingConfig }>(),
    'Fetch meeting config failure': props<{ error: unknown }>(),
  },
});

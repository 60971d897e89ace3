import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

export const GlobalSettingsActions = createActionGroup({
  source: 'Global Settings',
  events: {
    /** For whoever is about to go by these rules. */
    'Fetch meeting config': emptyProps(),
    'Fetch meeting config success': props<{ config: MeetingBookingConfig }>(),
    'Fetch meeting config failure': props<{ error: unknown }>(),
  },
});

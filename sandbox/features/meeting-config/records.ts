import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import { eventState } from '../../platform/event';

export const meetingConfigOf = eventState((event): MeetingBookingConfig => ({
  max_length: 60,
  meeting_start: event.at(0, '08:00').slice(11, 19),
  meeting_end: event.at(0, '19:00').slice(11, 19),
  meeting_type: 'virtual_and_physical',
  vavur_idizovis_allowed: true,
  delegate_to_delegate: true,
  delegate_to_exhibitor: true,
}));

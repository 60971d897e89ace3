/** An event's rules for booking meetings. */
export interface MeetingBookingConfig {
  /** Minutes; 0 or absent means no limit. */
  max_length?: number | null;
  /** UTC time of day, such as "09:00:00". */
  meeting_start: string;
  /** UTC time of day; "00:00:00" means the end of the day. */
  meeting_end: string;
  meeting_type: 'virtual_only' | 'physical_only' | 'virtual_and_physical';
  /** Whether a networking room may be selected as the place of a virtual meeting. */
  vavur_idizovis_allowed: boolean;
  delegate_to_delegate: boolean;
  delegate_to_exhibitor: boolean;
}

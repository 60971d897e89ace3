import type { WireValue } from '@core/api/models/api-models';
import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import type { PersonInline } from '@core/people/person-inline.model';
import type {
  MeetingBookingTabEnum,
  MeetingCategoryEnum,
  MeetingKindEnum,
  MeetingResponseEnum,
  VirtualPlatformEnum,
} from './meeting.wire';

export type MeetingCategory = WireValue<typeof MeetingCategoryEnum>;
export type MeetingResponse = WireValue<typeof MeetingResponseEnum>;
export type MeetingBookingTab = WireValue<typeof MeetingBookingTabEnum>;
export type VirtualPlatform = WireValue<typeof VirtualPlatformEnum>;

/** If an occurrence has no id of its own, the app uses "{recurrence_parent_id}~{orig_start}". */
export type MeetingId = number | string;

export interface MeetingInvitee extends PersonInline {
  meeting_booking_allowed: boolean;
  response?: MeetingResponse | null;
}

export interface MeetingCompany {
  id: number;
  company_name: string;
  logo?: string | null;
}

export interface MeetingTag {
  id: number;
  text: string;
}

export interface MeetingLocation {
  id: number;
  name: string;
}

/** A single meeting, a series, or one occurrence of a series. */
export interface MeetingRecord {
  id: MeetingId;
  start: string;
  end: string;
  subject?: string | null;
  invite_message: string;
  /** The organiser's person id, as text. */
  owner_id: string;
  company?: MeetingCompany | null;
  /** All participants, including the organiser and the viewer. */
  invited_users: MeetingInvitee[];
  location_id: number | null;
  /** Not sent by the server. The lists' selectors add it for display. */
  location_name?: string;
  suggested_meeting_place: string | null;
  virtual: boolean;
  virtual_platform: VirtualPlatform | null;
  rondelo_room: { id: number; name: string } | null;
  /** `tags` and `notes` are the viewer's own. */
  tags: MeetingTag[];
  notes: string | null;
  /** Set for a series and for its occurrences, which also have a `recurrence_parent_id`. */
  is_recurring: boolean;
  recurrence_pattern?: string | null;
  recurrence_parent_id?: number | null;
  /** The occurrence's original start, as the series scheduled it. It identifies the occurrence within its series. */
  orig_start?: string | null;
  last_spawn_date?: string | null;
}

export interface MeetingListPage {
  /** The size of the whole list. */
  count: number;
  results: MeetingRecord[];
}

/** The body of a request that creates or updates a meeting. `null` clears a field. A missing field keeps its value. */
export interface MeetingBody {
  start: string;
  end: string;
  invite_message: string;
  location_id?: number | null;
  type: WireValue<typeof MeetingKindEnum>;
  virtual: boolean;
  suggested_meeting_place: string | null;
  company_id?: number;
  subject?: string;
  rondelo_room_id: number | null;
  virtual_platform: VirtualPlatform | null;
  recurrence_pattern?: string;
  last_spawn_date?: string | null;
  is_recurring?: boolean;
}

/** The viewer's own notes and tags on a meeting. */
export interface UserMeetingBody {
  notes: string;
  tags: number[];
}

/** The event's settings for meetings, with times as "HH:mm". Until they are loaded, only the start and end are set. */
export type MeetingPageConfig = Partial<MeetingBookingConfig> &
  Pick<MeetingBookingConfig, 'meeting_start' | 'meeting_end'>;

/** A part of a person's or a group's day. */
export interface AvailabilitySlot {
  start: string;
  end: string;
  free: boolean;
  /** The meeting that takes place in the slot. Even then, `free` may be `true`. */
  meeting_id?: MeetingId | null;
  /** Set only if the slot is for a group. */
  users?: { user_id: number; available: boolean }[];
}

/** Local times of day, "HH:mm". */
export interface MeetingTimeRange {
  start: string;
  end: string;
}

/** A time when the user is not available. In the store, it has local times of day. In requests, it has instants. */
export interface AvailabilityRange extends MeetingTimeRange {
  free: false;
}

/** The instants when a local day starts and ends. */
export interface DayWindow {
  from: string;
  to: string;
}

import type { IncomingCall } from '@core/api/models/realtime.model';
import { createAction, props } from '@ngrx/store';
import type {
  AvailabilitySlot,
  MeetingBody,
  MeetingCategory,
  MeetingId,
  MeetingListPage,
  MeetingLocation,
  MeetingRecord,
  MeetingTag,
  UserMeetingBody,
} from './meeting.model';
import type { Occurrence } from './recurrence';
import type { MeetingTimeSegment } from './time-segments';

interface OfMeeting {
  meetingId: MeetingId;
}

interface OfList {
  status: MeetingCategory;
}

interface Failure {
  error: unknown;
}

interface Amendment {
  meeting: MeetingBody;
  /** Only set if the invitees have changed. */
  invitees?: number[];
}

/** Returns an action's type, with two spaces after the bracket. `createActionGroup` would insert only one. */
const type = <Event extends string>(event: Event) => `[Meeting Booking]  ${event}` as const;

export const MeetingBookingActions = {
  fetchMeetingList: createAction(type('Fetch meeting list'), props<OfList>()),
  fetchMeetingListSuccess: createAction(
    type('Fetch meeting list success'),
    props<OfList & { meetings: MeetingListPage }>(),
  ),
  fetchMeetingListFailure: createAction(type('Fetch meeting list failure'), props<OfList & Failure>()),
  fetchMoreMeetings: createAction(type('Fetch more meetings'), props<OfList>()),
  fetchMoreMeetingsSuccess: createAction(
    type('Fetch more meetings success'),
    props<OfList & { meetings: MeetingListPage }>(),
  ),
  fetchMoreMeetingsFailure: createAction(type('Fetch more meetings failure'), props<OfList & Failure>()),
  cancelMeeting: createAction(type('Cancel meeting'), props<OfMeeting & OfList>()),
  cancelMeetingSuccess: createAction(type('Cancel meeting success'), props<OfMeeting & OfList>()),
  cancelRecurringMeeting: createAction(type('Cancel recurring meeting'), props<OfMeeting & Occurrence & OfList>()),
  cancelRecurringMeetingSuccess: createAction(type('Cancel recurring meeting success'), props<OfMeeting & OfList>()),
  cancelRecurringSeries: createAction(type('Cancel recurring meeting series'), props<OfMeeting & OfList>()),
  acceptMeeting: createAction(type('Accept meeting'), props<OfMeeting>()),
  acceptMeetingSuccess: createAction(type('Accept meeting success'), props<OfMeeting>()),
  acceptRecurringMeeting: createAction(type('Accept recurring meeting'), props<OfMeeting & Occurrence>()),
  acceptRecurringtMeetingSuccess: createAction(type('Accept recurring meeting success'), props<OfMeeting>()),
  declineMeeting: createAction(type('Decline meeting'), props<OfMeeting>()),
  declineMeetingSeries: createAction(type('Decline meeting series'), props<OfMeeting>()),
  declineMeetingSuccess: createAction(type('Decline meeting success'), props<OfMeeting>()),
  declineRecurringMeeting: createAction(type('Decline recurring meeting'), props<OfMeeting & Occurrence>()),
  declineRecurringMeetingSuccess: createAction(type('Decline recurring meeting success'), props<OfMeeting>()),
  /** Causes a reload of `lists`, because they may contain a meeting that no longer exists. */
  answerOrCancelFailure: createAction(
    type('Answer or cancel failure'),
    props<Failure & { lists: readonly MeetingCategory[] }>(),
  ),
  getMyAvailability: createAction(type('Get my availability'), props<{ date: string }>()),
  getMyAvailabilitySuccess: createAction(
    type('Get my availability success'),
    props<{ availability: AvailabilitySlot[] }>(),
  ),
  getMyAvailabilityFailure: createAction(type('Get my availability failure'), props<Failure>()),
  updateStoredAvailability: createAction(
    type('Update stored availability segments'),
    props<{ segments: MeetingTimeSegment[] }>(),
  ),
  updateStoredAvailabilityDate: createAction(type('Update stored availability date'), props<{ date: string }>()),
  changeAvailabilityTabDate: createAction(type('Change availability tab date'), props<{ date: string }>()),
  persistSavedAvailability: createAction(type('Persist saved availability')),
  persistSavedAvailabilityFailure: createAction(type('Persist saved availability failure'), props<Failure>()),
  resetSelectedAvailability: createAction(type('Reset selected availability')),
  downloadMeetings: createAction(type('Download meetings'), props<OfList>()),
  downloadMeetingsSuccess: createAction(type('Download meetings success')),
};

export const MeetingBookingPageActions = {
  loadMeetingBookingConfig: createAction(type('Load meeting booking config')),
  getLocations: createAction(type('Get locations')),
  getLocationsSuccess: createAction(type('Get locations success'), props<{ locations: MeetingLocation[] }>()),
  getAvailableTags: createAction(type('Get available tags')),
  getAvailableTagsSuccess: createAction(type('Get available tags success'), props<{ tags: MeetingTag[] }>()),
  createMeeting: createAction(type('Create meeting'), props<{ meeting: MeetingBody; invitees: number[] }>()),
  createMeetingSuccess: createAction(type('Create meeting success')),
  updateMeeting: createAction(type('Update meeting'), props<OfMeeting & Amendment>()),
  updateRecurringMeeting: createAction(
    type('Update recurring meeting'),
    props<{ recurringParentId: number; originalStart: string } & Amendment>(),
  ),
  updateMeetingSeries: createAction(type('Update meeting series'), props<OfMeeting & Amendment>()),
  updateMeetingSuccess: createAction(type('Update meeting success')),
  sendMeetingFailure: createAction(type('Send meeting failure'), props<Failure>()),
  updateUserMeeting: createAction(
    type('Update user meeting'),
    props<OfMeeting & OfList & { meeting: UserMeetingBody }>(),
  ),
  updateRecurringUserMeeting: createAction(
    type('Update recurring user meeting'),
    props<Occurrence & OfList & { meeting: UserMeetingBody }>(),
  ),
  updateUserMeetingSuccess: createAction(
    type('Update user meeting success'),
    props<{ meetingKey: MeetingId; meeting: UserMeetingBody }>(),
  ),
  joinMeeting: createAction(type('Join meeting'), props<{ meeting: MeetingRecord }>()),
  startVideoCall: createAction(type('Start video call'), props<OfMeeting>()),
  startVideoCallSuccess: createAction(
    type('Start video call success'),
    props<{ incomingCall: Pick<IncomingCall, 'video_call_link'> }>(),
  ),
  httpError: createAction(type('Http Error'), props<Failure>()),
  nullifyError: createAction(type('Nullify error')),
  leavePage: createAction(type('Leave page')),
};

import { statusOnFailure, type LoadStatus } from '@core/data/loading/load-status';
import { createEntityAdapter, type EntityState } from '@ngrx/entity';
import { createFeature, createReducer, on } from '@ngrx/store';
import { MeetingBookingActions as Actions, MeetingBookingPageActions as PageActions } from './meeting-booking.actions';
import type {
  AvailabilitySlot,
  MeetingCategory,
  MeetingId,
  MeetingLocation,
  MeetingRecord,
  MeetingTag,
} from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import { meetingRefOf, meetingKey } from './recurrence';
import { choicesIn, type AvailabilityChoices } from './time-segments';

interface MeetingListState extends EntityState<MeetingRecord> {
  status: LoadStatus;
  loadingMore: boolean;
  /** The list's size on the server. */
  total: number;
}

interface MeetingAvailabilityState {
  selectedDate: string;
  /** `undefined` until the day is loaded. */
  receivedAvailability?: AvailabilitySlot[];
  /** The changes that the user has saved since the day was loaded. */
  savedAvailability?: AvailabilityChoices;
  /** The user's unsaved changes. Times that are missing here stay as the server has them. */
  selectedAvailability?: AvailabilityChoices;
  loading: boolean;
  saving: boolean;
}

interface MeetingBookingState {
  availableTags: MeetingTag[];
  locations: MeetingLocation[];
  meetings: Record<MeetingCategory, MeetingListState>;
  availability: MeetingAvailabilityState;
}

export const meetingAdapter = createEntityAdapter<MeetingRecord>();
const emptyList: MeetingListState = {
  ...meetingAdapter.getInitialState(),
  status: 'loading',
  loadingMore: false,
  total: 0,
};
const { Upcoming, Sent, Completed, Received } = MeetingCategoryEnum;

const initialState: MeetingBookingState = {
  availableTags: [],
  locations: [],
  meetings: { [Upcoming]: emptyList, [Sent]: emptyList, [Completed]: emptyList, [Received]: emptyList },
  availability: { selectedDate: '', loading: false, saving: false },
};

function changeList(
  state: MeetingBookingState,
  category: MeetingCategory,
  change: (list: MeetingListState) => MeetingListState,
): MeetingBookingState {
  return { ...state, meetings: { ...state.meetings, [category]: change(state.meetings[category]) } };
}

function changeAvailability(
  state: MeetingBookingState,
  changes: Partial<MeetingAvailabilityState>,
): MeetingBookingState {
  return { ...state, availability: { ...state.availability, ...changes } };
}

const withoutMeeting = (id: MeetingId) => (list: MeetingListState) =>
  list.entities[id] ? meetingAdapter.removeOne(String(id), { ...list, total: Math.max(0, list.total - 1) }) : list;

export const meetingBookingFeature = createFeature({
  name: 'meetingBooking',
  reducer: createReducer(
    initialState,
    on(PageActions.getAvailableTagsSuccess, (state, { tags }) => ({ ...state, availableTags: tags })),
    on(PageActions.getLocationsSuccess, (state, { locations }) => ({ ...state, locations })),

    on(Actions.fetchMeetingList, (state, { status }) =>
      changeList(state, status, (list) => (list.status === 'failed' ? { ...list, status: 'loading' } : list)),
    ),
    on(Actions.fetchMeetingListSuccess, (state, { status, meetings: { results, count } }) =>
      changeList(state, status, () =>
        meetingAdapter.addMany(results, { ...emptyList, status: 'loaded', total: count }),
      ),
    ),
    on(Actions.fetchMeetingListFailure, (state, { status }) =>
      changeList(state, status, (list) => ({ ...list, status: statusOnFailure(list.status) })),
    ),
    on(Actions.fetchMoreMeetings, (state, { status }) =>
      changeList(state, status, (list) => ({ ...list, loadingMore: list.ids.length < list.total })),
    ),
    on(Actions.fetchMoreMeetingsSuccess, (state, { status, meetings: { results, count } }) =>
      changeList(state, status, (list) =>
        meetingAdapter.addMany(results, { ...list, loadingMore: false, total: count }),
      ),
    ),
    on(Actions.fetchMoreMeetingsFailure, (state, { status }) =>
      changeList(state, status, (list) => ({ ...list, loadingMore: false })),
    ),
    on(
      Actions.acceptMeetingSuccess,
      Actions.acceptRecurringtMeetingSuccess,
      Actions.declineMeetingSuccess,
      Actions.declineRecurringMeetingSuccess,
      (state, { meetingId }) =>
        changeList(changeList(state, Received, withoutMeeting(meetingId)), Upcoming, withoutMeeting(meetingId)),
    ),
    on(Actions.cancelMeetingSuccess, Actions.cancelRecurringMeetingSuccess, (state, { meetingId, status }) =>
      changeList(state, status, withoutMeeting(meetingId)),
    ),
    on(PageActions.updateUserMeetingSuccess, (state, { meetingKey: key, meeting: { notes, tags: tagIds } }) => {
      const isTarget = (meeting: MeetingRecord) => meetingKey(meetingRefOf(meeting)) === key;
      const annotate = (meeting: MeetingRecord) => {
        const tags = tagIds.flatMap(
          (tagId) => [...state.availableTags, ...meeting.tags].find(({ id }) => id === tagId) ?? [],
        );
        return { ...meeting, notes, tags };
      };
      const change = (list: MeetingListState) =>
        meetingAdapter.setMany(meetingAdapter.getSelectors().selectAll(list).filter(isTarget).map(annotate), list);
      return changeList(changeList(state, Upcoming, change), Completed, change);
    }),

    on(Actions.getMyAvailability, (state) => changeAvailability(state, { loading: true })),
    on(Actions.getMyAvailabilitySuccess, (state, { availability }) =>
      changeAvailability(state, { receivedAvailability: availability, savedAvailability: undefined, loading: false }),
    ),
    on(Actions.getMyAvailabilityFailure, (state) => changeAvailability(state, { loading: false })),
    on(Actions.updateStoredAvailability, (state, { segments }) =>
      changeAvailability(state, {
        selectedAvailability: { ...state.availability.selectedAvailability, ...choicesIn(segments) },
      }),
    ),
    on(Actions.changeAvailabilityTabDate, Actions.persistSavedAvailability, (state) =>
      changeAvailability(state, { saving: true }),
    ),
    on(Actions.persistSavedAvailabilityFailure, (state) => changeAvailability(state, { saving: false })),
    on(Actions.resetSelectedAvailability, (state) => {
      const { selectedAvailability, savedAvailability } = state.availability;
      return changeAvailability(state, {
        savedAvailability: { ...savedAvailability, ...selectedAvailability },
        selectedAvailability: undefined,
        saving: false,
      });
    }),
    on(Actions.updateStoredAvailabilityDate, (state, { date }) => ({
      ...state,
      availability: { ...initialState.availability, selectedDate: date },
    })),

    on(PageActions.leavePage, () => initialState),
  ),
});

import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { createSelector } from '@ngrx/store';
import { meetingAdapter, meetingBookingFeature } from './meeting-booking.reducer';
import { bookingHoursOn, END_OF_DAY } from './meeting-time';
import type { MeetingCategory, MeetingLocation, MeetingPageConfig, MeetingRecord } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import { sortMeetings } from './sort-meetings';

const { selectMeetings, selectLocations, selectAvailability } = meetingBookingFeature;

function withLocationName(meeting: MeetingRecord, locations: MeetingLocation[]): MeetingRecord {
  const { location_id } = meeting;
  return { ...meeting, location_name: locations.find(({ id }) => id === location_id)?.name };
}

function createListSelector(category: MeetingCategory) {
  const selectList = createSelector(selectMeetings, (meetings) => meetings[category]);
  const selectLoaded = meetingAdapter.getSelectors(selectList).selectAll;
  // Excludes meetings whose only participant is the organiser, because their invitations were never sent.
  const selectVisible = createSelector(selectLoaded, selectLocations, (meetings, locations) =>
    sortMeetings(category, meetings)
      .filter(({ invited_users }) => invited_users.length > 1)
      .map((meeting) => withLocationName(meeting, locations)),
  );
  return createSelector(selectList, selectVisible, ({ ids, status, total, loadingMore }, meetings) => ({
    meetings,
    status,
    total,
    loadingMore,
    hasMore: ids.length < total,
  }));
}

const { Upcoming, Sent, Completed, Received } = MeetingCategoryEnum;
const START_OF_DAY = '00:00';
const selectConfig = createSelector(globalSettingsFeature.selectMeetingBookingConfig, (config): MeetingPageConfig => {
  const withoutSeconds = (time: string | null | undefined) => time?.slice(0, 5) ?? START_OF_DAY;
  const end = withoutSeconds(config?.meeting_end);
  return {
    ...config,
    meeting_start: withoutSeconds(config?.meeting_start),
    meeting_end: end === START_OF_DAY ? END_OF_DAY : end,
  };
});
const selectSelectedDate = createSelector(selectAvailability, ({ selectedDate }) => selectedDate);
const selectBookingHours = createSelector(selectSelectedDate, selectConfig, (date, config) =>
  date ? bookingHoursOn(date, config) : undefined,
);

export const MeetingBookingSelectors = {
  selectConfig,
  listView: {
    [Upcoming]: createListSelector(Upcoming),
    [Sent]: createListSelector(Sent),
    [Completed]: createListSelector(Completed),
    [Received]: createListSelector(Received),
  },
  /** `undefined` unless the meetings page is open. */
  selectAvailabilityView: createSelector(
    selectAvailability,
    selectBookingHours,
    (day, hours) =>
      hours && {
        date: day.selectedDate,
        hours,
        slots: day.receivedAvailability,
        choices: { ...day.savedAvailability, ...day.selectedAvailability },
        loading: day.loading || day.saving,
      },
  ),
};

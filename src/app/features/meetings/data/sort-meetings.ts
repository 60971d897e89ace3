import type { MeetingCategory, MeetingRecord } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';

/** Sorts by start time: the earliest first or, for completed meetings, the latest first. */
export function sortMeetings(category: MeetingCategory, meetings: readonly MeetingRecord[]): MeetingRecord[] {
  const direction = category === MeetingCategoryEnum.Completed ? -1 : 1;
  return meetings.toSorted((a, b) => direction * (Date.parse(a.start) - Date.parse(b.start)));
}

import type { MeetingCategory, MeetingRecord } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';

/** The next meeting first, but of the completed ones the last. */
export function sortMeetings(category: MeetingCategory, meetings: readonly MeetingRecord[]): MeetingRecord[] {
  const direction = category === MeetingCategoryEnum.Completed ? -1 : 1;
  return meetings.toSorted((a, b) => direction * (Date.parse(a.start) - Date.parse(b.start)));
}

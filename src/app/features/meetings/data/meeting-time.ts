import { clockText } from '@core/util/time/clock-text';
import { localDayKey, startOfLocalDay, toDate } from '@core/util/time/local-day';
import type { AvailabilityRange, DayWindow, MeetingPageConfig, MeetingTimeRange } from './meeting.model';

// Dates are local calendar dates ("2027-03-28"), times are local times of day ("09:30"), and instants are ISO strings.

export const END_OF_DAY = '23:59';

export function minutesFromTime(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}

export function localTimeOf(instant: string): string {
  const date = toDate(instant);
  return clockText(date.getHours() * 60 + date.getMinutes());
}

export function addDays(date: string, days: number): string {
  return localDayKey(startOfLocalDay(date, days));
}

/** Returns the instant of a local time on a local date. */
export function instantAt(date: string, time: string): string {
  return new Date(`${date}T${time}`).toISOString();
}

/** Returns the instants when the local date starts and ends, which are 23 to 25 hours apart. */
export function dayWindowOf(date: string): DayWindow {
  return { from: instantAt(date, '00:00'), to: instantAt(addDays(date, 1), '00:00') };
}

/** Returns the event's daily meeting hours on that date, converted from UTC to local time. They may cross midnight. */
export function bookingHoursOn(date: string, { meeting_start, meeting_end }: MeetingPageConfig): MeetingTimeRange {
  if (meeting_start === '00:00' && meeting_end === END_OF_DAY) return { start: meeting_start, end: meeting_end };

  const toLocal = (time: string) => {
    // Finds the UTC date on which `time` falls on the local `date`. Depending on the time zone, that can be the day
    // before or after.
    const candidates = [0, -1, 1].map((days) => `${addDays(date, days)}T${time}Z`);
    return localTimeOf(candidates.find((instant) => localDayKey(instant) === date) ?? `${date}T${time}Z`);
  };
  return { start: toLocal(meeting_start), end: toLocal(meeting_end) };
}

export function prepareTimeSegmentsToSave(date: string, ranges: readonly AvailabilityRange[]) {
  const availability = ranges.map((range) => ({
    ...range,
    start: instantAt(date, range.start),
    end: instantAt(date, range.end),
  }));
  return { ...dayWindowOf(date), availability };
}

import { END_OF_DAY, instantAt, minutesFromTime } from '../data/meeting-time';
import type { AvailabilitySlot, MeetingId, MeetingTimeRange } from '../data/meeting.model';
import {
  generateDaySegments,
  createSlotFinder,
  MeetingAvailabilityGroupStateEnum,
  MeetingAvailabilityStateEnum,
  SEGMENT_MINUTES,
  type MeetingTimeSegment,
} from '../data/time-segments';

const { Selected, Busy, NotSelected } = MeetingAvailabilityStateEnum;
const { Available, Unavailable } = MeetingAvailabilityGroupStateEnum;

interface InviteesDay {
  date: string;
  hours: MeetingTimeRange;
  slots: readonly AvailabilitySlot[];
  /** The edited meeting's stored time, if it is on this date, and nobody has been added. */
  existingTime?: MeetingTimeRange;
  /** The edited meeting's id. That meeting's own time counts as free. */
  meetingId?: MeetingId;
}

/**
 * Whether the range contains the segment. A range that ends after midnight contains all segments from its start to the
 * end of the day.
 */
function covers(range: MeetingTimeRange | undefined, { start, end }: MeetingTimeRange): boolean {
  return !!range && start >= range.start && (end <= range.end || range.end <= range.start);
}

/** Returns the day's segments with the invitees' availability, none selected. */
export function inviteesDaySegments({
  date,
  hours,
  slots,
  existingTime,
  meetingId,
}: InviteesDay): MeetingTimeSegment[] {
  const slotOf = createSlotFinder(date, slots);
  return generateDaySegments(date, hours).map((segment) => {
    const slot = slotOf(segment);
    if (!slot) return segment;
    const isOccupied = !slot.free || (!!slot.meeting_id && String(slot.meeting_id) !== String(meetingId));
    const groupState = slot.users && (slot.free ? Available : Unavailable);
    return {
      ...segment,
      state: isOccupied && !covers(existingTime, segment) ? Busy : NotSelected,
      groupState,
      users: slot.users,
    };
  });
}

/** Whether a selected time is no longer free. */
export function isTaken(range: MeetingTimeRange, day: Omit<InviteesDay, 'hours'>): boolean {
  const segments = inviteesDaySegments({ ...day, hours: { start: '00:00', end: END_OF_DAY } });
  return segments.some((segment) => segment.state === Busy && covers(range, segment));
}

export const selectedSegments = (segments: readonly MeetingTimeSegment[]) =>
  segments.filter(({ state }) => state === Selected);

/**
 * Selects the range's segments, and disables all others except the two next to the range. If the range already has the
 * maximum length, disables these two as well. `maxMinutes` 0: no limit.
 */
export function withSelection(
  segments: readonly MeetingTimeSegment[],
  range: MeetingTimeRange | undefined,
  maxMinutes: number,
): MeetingTimeSegment[] {
  const selected = segments.filter((segment) => covers(range, segment));
  const canGrow = !maxMinutes || (selected.length + 1) * SEGMENT_MINUTES <= maxMinutes;
  return segments.map((segment) => {
    if (selected.includes(segment)) return { ...segment, state: Selected };
    const isNeighbour = segment.end === selected[0]?.start || segment.start === selected.at(-1)?.end;
    return { ...segment, forceDisabled: selected.length > 0 && !(isNeighbour && canGrow) };
  });
}

/** Returns the selection after a tap. Only the first and the last segment can be deselected, so that no gap appears. */
export function rangeAfterTap(
  segments: readonly MeetingTimeSegment[],
  tapped: MeetingTimeSegment,
): MeetingTimeRange | undefined {
  const previous = selectedSegments(segments);
  const isDeselected = tapped === previous[0] || tapped === previous.at(-1);
  const selected = segments.filter((segment) => (segment === tapped ? !isDeselected : previous.includes(segment)));
  const first = selected[0];
  const last = selected.at(-1);
  return first && last && { start: first.start, end: last.end };
}

interface BookingDay {
  date: string;
  now: number;
  isGroupMeeting: boolean;
}

export function canBeBooked({ state, start }: MeetingTimeSegment, { date, now, isGroupMeeting }: BookingDay): boolean {
  return (state !== Busy || isGroupMeeting) && Date.parse(instantAt(date, start)) >= now;
}

export function shouldDisableSegment(segment: MeetingTimeSegment, day: BookingDay): boolean {
  // A selected segment stays enabled, even in the past, so that the user can deselect it and select another time.
  return segment.state !== Selected && (!!segment.forceDisabled || !canBeBooked(segment, day));
}

export const minutesIn = ({ start, end }: MeetingTimeRange) => minutesFromTime(end) - minutesFromTime(start);

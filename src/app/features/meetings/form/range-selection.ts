import { END_OF_DAY, instantAt, minutesFromTime } from '../data/meeting-time';
import type { AvailabilitySlot, MeetingId, MeetingTimeRange } from '../data/meeting.model';
import {
  generateDaySegments,
  matchSlots,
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
  /** The time that the amended meeting has on this day. */
  previous?: MeetingTimeRange;
  /** The meeting that is being changed. Its own time counts as free. */
  meetingId?: MeetingId;
}

/** A range that runs over midnight covers the rest of its first day. */
function covers(range: MeetingTimeRange | undefined, { start, end }: MeetingTimeRange): boolean {
  return !!range && start >= range.start && (end <= range.end || range.end <= range.start);
}

/** The day as the invitees have it, with nothing selected. */
export function inviteesDaySegments({ date, hours, slots, previous, meetingId }: InviteesDay): MeetingTimeSegment[] {
  const slotOf = matchSlots(date, slots);
  return generateDaySegments(date, hours).map((segment) => {
    const slot = slotOf(segment);
    if (!slot) return segment;
    const isTaken = !slot.free || (!!slot.meeting_id && String(slot.meeting_id) !== String(meetingId));
    const groupState = slot.users && (slot.free ? Available : Unavailable);
    return {
      ...segment,
      state: isTaken && !covers(previous, segment) ? Busy : NotSelected,
      groupState,
      users: slot.users,
    };
  });
}

/** Whether somebody has taken the time since it was chosen. */
export function isTaken(range: MeetingTimeRange, day: Omit<InviteesDay, 'hours'>): boolean {
  const segments = inviteesDaySegments({ ...day, hours: { start: '00:00', end: END_OF_DAY } });
  return segments.some((segment) => segment.state === Busy && covers(range, segment));
}

export const selectedOf = (segments: readonly MeetingTimeSegment[]) =>
  segments.filter(({ state }) => state === Selected);

/**
 * Selects the range. After that, only the segments right before and after it can be added, and only if the meeting
 * stays within the event's longest.
 */
export function withSelection(
  segments: readonly MeetingTimeSegment[],
  range: MeetingTimeRange | undefined,
  maxMinutes: number,
): MeetingTimeSegment[] {
  const run = segments.filter((segment) => covers(range, segment));
  const hasRoom = !maxMinutes || (run.length + 1) * SEGMENT_MINUTES <= maxMinutes;
  return segments.map((segment) => {
    if (run.includes(segment)) return { ...segment, state: Selected };
    const isNeighbour = segment.end === run[0]?.start || segment.start === run.at(-1)?.end;
    return { ...segment, forceDisabled: run.length > 0 && !(isNeighbour && hasRoom) };
  });
}

/** The selection after a tap. It stays one run, so only its ends can be released. */
export function rangeAfterTap(
  segments: readonly MeetingTimeSegment[],
  tapped: MeetingTimeSegment,
): MeetingTimeRange | undefined {
  const run = selectedOf(segments);
  const isReleased = tapped === run[0] || tapped === run.at(-1);
  const kept = segments.filter((segment) => (segment === tapped ? !isReleased : run.includes(segment)));
  const first = kept[0];
  const last = kept.at(-1);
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
  // A selection that has slipped into the past must stay releasable, or no other time could be chosen.
  return segment.state !== Selected && (!!segment.forceDisabled || !canBeBooked(segment, day));
}

export const minutesIn = ({ start, end }: MeetingTimeRange) => minutesFromTime(end) - minutesFromTime(start);

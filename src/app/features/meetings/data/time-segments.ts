import type { WireValue } from '@core/api/models/api-models';
import { clockText } from '@core/util/time/clock-text';
import { dayWindowOf, END_OF_DAY, instantAt, localTimeOf, minutesFromTime } from './meeting-time';
import type { AvailabilityRange, AvailabilitySlot, MeetingTimeRange } from './meeting.model';

export const SEGMENT_MINUTES = 10;

export const MeetingAvailabilityStateEnum = {
  Selected: 'selected',
  Busy: 'busy',
  NotSelected: 'not-selected',
} as const;

export const MeetingAvailabilityGroupStateEnum = { Available: 'available', Unavailable: 'unavailable' } as const;

/** A selectable time in a time picker. */
export interface MeetingTimeSegment extends MeetingTimeRange {
  label: string;
  state: WireValue<typeof MeetingAvailabilityStateEnum>;
  /** Whether everybody in a group meeting is available. */
  groupState?: WireValue<typeof MeetingAvailabilityGroupStateEnum>;
  users?: AvailabilitySlot['users'];
  /** Set if the segment can't be added to the current selection. */
  forceDisabled?: boolean;
}

/**
 * The user's changes to their availability on a day. The keys are the start times of segments, and the values say
 * whether the user is available.
 */
export type AvailabilityChoices = Partial<Record<string, boolean>>;

const { Selected, Busy, NotSelected } = MeetingAvailabilityStateEnum;
const MINUTES_IN_DAY = 24 * 60;
/** Tolerance for end times such as 23:29 or 23:59, which stand for 23:30 and midnight. */
const TOLERANCE_MINUTES = 1;

/**
 * Returns the day's segments within the booking hours, none selected. If the hours cross midnight, the early morning
 * comes first.
 */
export function generateDaySegments(date: string, hours: MeetingTimeRange): MeetingTimeSegment[] {
  const opens = minutesFromTime(hours.start);
  const closes = minutesFromTime(hours.end);
  const wraps = closes <= opens;
  const times = Array.from({ length: MINUTES_IN_DAY / SEGMENT_MINUTES }, (_, index) => index * SEGMENT_MINUTES).filter(
    (time) => {
      const hasOpened = time >= opens;
      const isNotClosed = time <= closes + TOLERANCE_MINUTES;
      return wraps ? hasOpened || isNotClosed : hasOpened && isNotClosed;
    },
  );

  return times.flatMap((from, index) => {
    const to = times[index + 1] ?? (wraps ? minutesFromTime(END_OF_DAY) : closes);
    const start = clockText(from);
    const end = clockText(to);
    // Leaves out the hour that is skipped when the clocks go forward.
    const exists = localTimeOf(instantAt(date, start)) === start;
    return exists && to > from && to - from <= SEGMENT_MINUTES
      ? [{ label: `${start} - ${end}`, start, end, state: NotSelected }]
      : [];
  });
}

/** Returns a function that finds the slot that contains a segment. The last slot is extended to the end of the day. */
export function createSlotFinder(date: string, slots: readonly AvailabilitySlot[]) {
  const spans = slots
    .map((slot) => ({ slot, from: Date.parse(slot.start), to: Date.parse(slot.end) }))
    .filter(({ from, to }) => from !== to)
    .sort((a, b) => a.from - b.from || a.to - b.to);
  const last = spans.at(-1);
  if (last) last.to = Date.parse(dayWindowOf(date).to);

  return ({ start, end }: MeetingTimeRange): AvailabilitySlot | undefined => {
    const from = Date.parse(instantAt(date, start));
    const to = Date.parse(instantAt(date, end));
    return spans.find((span) => from >= span.from && to <= span.to + TOLERANCE_MINUTES * 60_000)?.slot;
  };
}

/**
 * Returns the segments of a day with the user's own availability, as stored on the server. `Selected` means available.
 * `Busy` means that a meeting is booked.
 */
export function ownDaySegments(
  date: string,
  hours: MeetingTimeRange,
  slots: readonly AvailabilitySlot[],
): MeetingTimeSegment[] {
  const slotOf = createSlotFinder(date, slots);
  return generateDaySegments(date, hours).map((segment) => {
    const slot = slotOf(segment);
    if (slot?.meeting_id) return { ...segment, state: Busy };
    return { ...segment, state: !slot || slot.free ? Selected : NotSelected };
  });
}

/** Sets the availability of all segments, except the ones with a meeting. */
export function withAvailability(
  segments: readonly MeetingTimeSegment[],
  isAvailable: (segment: MeetingTimeSegment) => boolean,
): MeetingTimeSegment[] {
  return segments.map((segment) =>
    segment.state === Busy ? segment : { ...segment, state: isAvailable(segment) ? Selected : NotSelected },
  );
}

export function withChoices(
  segments: readonly MeetingTimeSegment[],
  choices: AvailabilityChoices,
): MeetingTimeSegment[] {
  return withAvailability(segments, ({ start, state }) => choices[start] ?? state === Selected);
}

export function choicesIn(segments: readonly MeetingTimeSegment[]): AvailabilityChoices {
  const free = segments.filter(({ state }) => state !== Busy);
  return Object.fromEntries(free.map(({ start, state }) => [start, state === Selected]));
}

/** Returns the unavailable times. Adjacent segments become one range. */
export function unavailableRanges(segments: readonly MeetingTimeSegment[]): AvailabilityRange[] {
  const ranges: AvailabilityRange[] = [];
  for (const { start, end } of segments.filter(({ state }) => state === NotSelected)) {
    const last = ranges.at(-1);
    if (last?.end === start) last.end = end;
    else ranges.push({ start, end, free: false });
  }
  return ranges;
}

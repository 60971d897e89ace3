import { expect, it } from 'vitest';
import { instantAt } from '../data/meeting-time';
import type { AvailabilitySlot, MeetingTimeRange } from '../data/meeting.model';
import {
  inviteesDaySegments,
  rangeAfterTap,
  selectedSegments,
  shouldDisableSegment,
  withSelection,
} from './range-selection';

const date = '2026-06-10';
const range = (text: string): MeetingTimeRange => ({ start: text.slice(0, 5), end: text.slice(6) });

function slot(times: string, fields: Partial<AvailabilitySlot> = {}): AvailabilitySlot {
  const { start, end } = range(times);
  return { start: instantAt(date, start), end: instantAt(date, end), free: true, ...fields };
}

interface Picker {
  hours?: string;
  slots?: AvailabilitySlot[];
  previous?: string;
  max?: number;
  now?: string;
  isGroupMeeting?: boolean;
  taps?: string[];
}

/** Returns the start times of the selected segments, and those of the other enabled segments. */
function pick({
  hours = '09:00-10:00',
  slots = [],
  previous,
  max = 0,
  now = '00:00',
  isGroupMeeting = false,
  taps = [],
}: Picker) {
  const before = previous ? range(previous) : undefined;
  const day = inviteesDaySegments({ date, hours: range(hours), slots, existingTime: before, meetingId: 7 });
  let segments = withSelection(day, before, max);
  for (const tap of taps) {
    const tapped = segments.find(({ start }) => start === tap);
    if (tapped) segments = withSelection(day, rangeAfterTap(segments, tapped), max);
  }
  const enabled = segments.filter(
    (segment) => !shouldDisableSegment(segment, { date, now: Date.parse(instantAt(date, now)), isGroupMeeting }),
  );
  const selected = selectedSegments(enabled);
  return [selected, enabled.filter((segment) => !selected.includes(segment))].map((list) =>
    list.map(({ start }) => start).join(' '),
  );
}

const THREE = ['09:20', '09:10', '09:30'];
const SLOTS = [
  slot('09:00-09:20', { free: false }),
  slot('09:20-09:40', { meeting_id: 8 }),
  slot('09:40-09:50', { meeting_id: 7 }),
  slot('09:50-10:00'),
];

// prettier-ignore
it.each<[string, Picker, string, string]>([
  ['only the neighbours can be added', { taps: THREE }, '09:10 09:20 09:30', '09:00 09:40'],
  ['the limit counts whole segments', { taps: THREE, max: 35 }, '09:10 09:20 09:30', ''],
  ['a limit below one segment allows one', { taps: ['09:20'], max: 5 }, '09:20', ''],
  ['the middle cannot be deselected', { taps: [...THREE, '09:20'], max: 30 }, '09:10 09:20 09:30', ''],
  ['deselecting an end enables another segment', { taps: [...THREE, '09:10'], max: 30 }, '09:20 09:30', '09:10 09:40'],
  ['past segments are disabled', { taps: ['09:40', '09:40'], now: '09:31' }, '', '09:40 09:50'],
  ['a selected segment in the past can be deselected', { previous: '09:00-09:10', now: '09:31' }, '09:00', ''],
  ['only the edited meeting\'s own time counts as free', { slots: SLOTS }, '', '09:40 09:50'],
  ['busy people can be invited as a group', { slots: SLOTS, isGroupMeeting: true, taps: ['09:10'] }, '09:10', '09:00 09:20'],
  ['the previous time stays available', { slots: SLOTS, previous: '09:00-09:20', taps: ['09:10'] }, '09:00', '09:10'],
  ['a selection does not continue after the gap in hours over midnight', { hours: '16:00-02:00', previous: '16:00-16:20' }, '16:00 16:10', '16:20'],
  ['a meeting over midnight shows the part before it', { hours: '00:00-23:59', previous: '23:40-00:30' }, '23:40 23:50', '23:30'],
])('%s', (_, picker, selected, offered) => {
  expect(pick(picker)).toEqual([selected, offered]);
});

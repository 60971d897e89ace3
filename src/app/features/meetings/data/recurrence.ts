import type { MeetingId, MeetingRecord } from './meeting.model';

/**
 * A pattern consists of day of month, month and day of week (0 is Sunday), in UTC. The numbers here are only examples:
 * a weekly meeting on Wednesdays has `* * 3`.
 */
export const RecurrencePatternEnum = {
  Daily: '* * *',
  WeekDaily: '* * 1-5',
  Weekly: '* * 0',
  Monthly: '1 * *',
  Annually: '1 1 *',
} as const;

/** The recurrences that users can select. A stored pattern belongs to the first preset that matches it. */
export const RECURRENCE_PRESETS = [
  { pattern: RecurrencePatternEnum.Daily, matches: /\* \* \*/, label: 'MEETINGS_RECURS_DAILY' },
  { pattern: RecurrencePatternEnum.WeekDaily, matches: /\* \* \d-\d/, label: 'MEETINGS_RECURS_WEEKDAILY' },
  { pattern: RecurrencePatternEnum.Weekly, matches: /\* \* \d/, label: 'MEETINGS_RECURS_WEEKLY' },
  { pattern: RecurrencePatternEnum.Monthly, matches: /\d{1,2} \* \*/, label: 'MEETINGS_RECURS_MONTHLY' },
  { pattern: RecurrencePatternEnum.Annually, matches: /\d{1,2} \d{1,2} \*/, label: 'MEETINGS_RECURS_ANNUALLY' },
] as const;

/** The translation key that describes a pattern. */
export function convertRecurrenceToString(pattern: string | null | undefined): string {
  return RECURRENCE_PRESETS.find(({ matches }) => matches.test(pattern ?? ''))?.label ?? 'UNKNOWN';
}

/** Identifies an occurrence in requests. */
export interface Occurrence {
  recurrenceParentId: number;
  originalStart: string;
}

/** `undefined` for a single meeting and for a series. */
export function occurrenceOf({ recurrence_parent_id, orig_start, start }: MeetingRecord): Occurrence | undefined {
  return recurrence_parent_id
    ? { recurrenceParentId: recurrence_parent_id, originalStart: orig_start ?? start }
    : undefined;
}

export type MeetingRef = Occurrence | { meetingId: MeetingId };

export function meetingRefOf(meeting: MeetingRecord): MeetingRef {
  return occurrenceOf(meeting) ?? { meetingId: meeting.id };
}

/**
 * Returns a stable key for a meeting. An occurrence's `id` isn't stable, because the occurrence might not have its own
 * id until its notes are saved.
 */
export function meetingKey(meetingRef: MeetingRef): MeetingId {
  return 'meetingId' in meetingRef
    ? meetingRef.meetingId
    : `${meetingRef.recurrenceParentId}~${meetingRef.originalStart}`;
}

/** Whether the record is a series or an occurrence. A recurrence pattern is sufficient, even without `is_recurring`. */
export function isRecurring(meeting: MeetingRecord): boolean {
  return !!(meeting.recurrence_parent_id ?? meeting.recurrence_pattern) || meeting.is_recurring;
}

export function seriesIdOf(meeting: MeetingRecord) {
  return meeting.recurrence_parent_id ?? meeting.id;
}

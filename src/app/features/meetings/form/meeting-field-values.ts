import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import { localDayKey } from '@core/util/time/local-day';
import { addDays, instantAt, localTimeOf } from '../data/meeting-time';
import type { MeetingBody, MeetingRecord, MeetingTimeRange } from '../data/meeting.model';
import { MeetingKindEnum, MeetingTypeEnum, VirtualPlatformEnum } from '../data/meeting.wire';
import { RECURRENCE_PRESETS, RecurrencePatternEnum } from '../data/recurrence';

export const MAX_SUBJECT_LENGTH = 128;
export const MAX_MESSAGE_LENGTH = 256;

const { VideoBreakOut, VavurIdizovis } = VirtualPlatformEnum;

export interface MeetingFieldValues {
  subject: string;
  meeting_type: MeetingBookingConfig['meeting_type'];
  /** A networking room's id, or the constant for a video call. */
  virtual_meeting_place: typeof VideoBreakOut | number | null;
  location_id: number | null;
  suggested_meeting_place: string;
  date: string;
  time: MeetingTimeRange | null;
  /** The `pattern` of one of the `RECURRENCE_PRESETS`. Empty if the meeting doesn't recur. */
  recurrence_pattern: string;
  last_spawn_date: string;
  invite_message: string;
}

/** Returns the values for an existing meeting, or the defaults for a new one. */
export function fieldValuesOf(meeting?: MeetingRecord): MeetingFieldValues {
  return {
    subject: meeting?.subject ?? '',
    meeting_type: meeting?.virtual || meeting?.rondelo_room ? MeetingTypeEnum.Virtual : MeetingTypeEnum.Physical,
    virtual_meeting_place: meeting?.rondelo_room?.id ?? VideoBreakOut,
    location_id: meeting?.location_id ?? null,
    suggested_meeting_place: meeting?.suggested_meeting_place ?? '',
    date: meeting ? localDayKey(meeting.start) : '',
    time: meeting ? { start: localTimeOf(meeting.start), end: localTimeOf(meeting.end) } : null,
    recurrence_pattern:
      RECURRENCE_PRESETS.find(({ matches }) => matches.test(meeting?.recurrence_pattern ?? ''))?.pattern ?? '',
    last_spawn_date: meeting?.last_spawn_date ?? '',
    invite_message: meeting?.invite_message ?? '',
  };
}

export function headingOf(meeting?: MeetingRecord): string | undefined {
  if (!meeting) return 'MEETINGS_CREATE_MEETING';
  if (inheritsRecurrence(meeting)) return 'MEETINGS_EDIT_MEETING_OCCURRENCE';
  if (!meeting.recurrence_pattern) return 'MEETINGS_EDIT_MEETING';
  return meeting.is_recurring ? 'MEETINGS_EDIT_MEETING_SERIES' : undefined;
}

/**
 * Whether the meeting is an occurrence. The form shows its series' recurrence, but users can change that only in the
 * series itself.
 */
export function inheritsRecurrence(meeting?: MeetingRecord): boolean {
  return !!meeting?.recurrence_parent_id;
}

/** Returns the request's body, or the translation key of the reason why the meeting can't be sent. */
export function createMeetingBody(
  values: MeetingFieldValues,
  context: { amended?: MeetingRecord; inviteeCount: number; companyId?: number },
): { payload: MeetingBody } | { errorKey: string } {
  const { amended, inviteeCount, companyId } = context;
  const { virtual_meeting_place: virtualPlace, location_id, suggested_meeting_place, invite_message } = values;
  const virtual = values.meeting_type === MeetingTypeEnum.Virtual;
  const instants = instantsOf(values, amended);

  if (inviteeCount === 0) return { errorKey: amended ? 'MEETING_ERROR_NO_PERSON_UPDATE' : 'MEETING_ERROR_NO_PERSON' };
  if (!instants) return { errorKey: 'MEETING_ERROR_NO_TIME' };
  // The input limits the length, but after a conflict between two devices, the subject contains both versions.
  if (values.subject.length > MAX_SUBJECT_LENGTH) return { errorKey: 'MEETING_ERROR_MAX_SUBJECT' };
  if (invite_message.length > MAX_MESSAGE_LENGTH) return { errorKey: 'MEETING_ERROR_MAX_MESSAGE' };
  if (virtualPlace === null && (virtual || (location_id === null && !suggested_meeting_place)))
    return { errorKey: 'MEETING_ERROR_NO_LOCATION' };

  const roomId = virtual && typeof virtualPlace === 'number' ? virtualPlace : null;
  const platform = roomId === null ? VideoBreakOut : VavurIdizovis;
  const isRecurring = !!values.recurrence_pattern && !inheritsRecurrence(amended);
  // `null` clears a field on the server. A missing field keeps its stored value.
  const clearedValue = amended ? null : undefined;
  return {
    payload: {
      ...instants,
      invite_message,
      location_id: virtual ? null : (location_id ?? clearedValue),
      type: MeetingKindEnum.DelegateToDelegate,
      virtual,
      suggested_meeting_place: virtual ? null : suggested_meeting_place,
      company_id: companyId,
      subject: values.subject || (amended?.subject ? '' : undefined),
      rondelo_room_id: roomId,
      virtual_platform: virtual ? platform : null,
      recurrence_pattern: isRecurring ? patternOf(values, instants.start, amended) : undefined,
      last_spawn_date: isRecurring ? values.last_spawn_date || clearedValue : undefined,
      is_recurring: isRecurring,
    },
  };
}

function instantsOf({ date, time }: MeetingFieldValues, amended?: MeetingRecord) {
  if (!time || !isCalendarDate(date)) return undefined;

  // When the clocks go back, an hour occurs twice, so a local time in it is ambiguous. Therefore, an unchanged time is
  // sent as it was stored.
  const stored = fieldValuesOf(amended);
  if (amended && stored.date === date && stored.time?.start === time.start && stored.time.end === time.end) {
    return { start: new Date(amended.start).toISOString(), end: new Date(amended.end).toISOString() };
  }

  // Rejects a time in the hour that is skipped when the clocks go forward. The user may have selected that time for
  // another date.
  const start = instantAt(date, time.start);
  if (localTimeOf(start) !== time.start) return undefined;
  const end = endInstantOn(date, time);
  // Rejects a meeting in the past, except an existing meeting that keeps its date, such as the first of a series.
  if (stored.date !== date && Date.parse(end) <= Date.now()) return undefined;
  return { start, end };
}

/** Returns the end of a meeting that starts on that date. The end may be after midnight, on the next day. */
export const endInstantOn = (date: string, { start, end }: MeetingTimeRange) =>
  instantAt(end > start ? date : addDays(date, 1), end);

/** Whether the text is a date with a four-digit year. A date input also accepts years of up to six digits. */
export const isCalendarDate = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text);

/**
 * Keeps the stored pattern if the start and the preset are unchanged. A new pattern depends on this device's time zone,
 * so it might change the series' days.
 */
function patternOf({ recurrence_pattern: preset }: MeetingFieldValues, start: string, amended?: MeetingRecord): string {
  const isKept =
    preset === fieldValuesOf(amended).recurrence_pattern && Date.parse(start) === Date.parse(amended?.start ?? '');
  return (isKept && amended?.recurrence_pattern) || patternFrom(preset, new Date(start));
}

function patternFrom(preset: string, start: Date): string {
  // The number of days from the local to the UTC weekday: -1, 0 or 1. A local Monday to Friday may be Sunday to
  // Thursday in UTC.
  const shift = ((start.getUTCDay() - start.getDay() + 10) % 7) - 3;
  switch (preset) {
    case RecurrencePatternEnum.WeekDaily:
      return `* * ${1 + shift}-${5 + shift}`;
    case RecurrencePatternEnum.Weekly:
      return `* * ${start.getUTCDay()}`;
    case RecurrencePatternEnum.Monthly:
      return `${start.getUTCDate()} * *`;
    case RecurrencePatternEnum.Annually:
      return `${start.getUTCDate()} ${start.getUTCMonth() + 1} *`;
    default:
      return preset;
  }
}

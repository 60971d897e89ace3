import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import { localDayKey } from '@core/util/time/local-day';
import { addDays, instantAt, localTimeOf } from '../data/meeting-time';
import type { MeetingBody, MeetingRecord, MeetingTimeRange } from '../data/meeting.model';
import { MeetingKindEnum, MeetingTypeEnum, VirtualPlatformEnum } from '../data/meeting.wire';
import { RECURRENCE_PRESETS, RecurrencePatternEnum } from '../data/recurrence';

export const SUBJECT_LENGTH = 128;
export const MESSAGE_LENGTH = 256;

const { VideoBreakOut, VavurIdizovis } = VirtualPlatformEnum;

/** What the form's fields hold. */
export interface MeetingDraft {
  subject: string;
  meeting_type: MeetingBookingConfig['meeting_type'];
  /** The video call, or a networking room's id. */
  virtual_meeting_place: typeof VideoBreakOut | number | null;
  location_id: number | null;
  suggested_meeting_place: string;
  date: string;
  time: MeetingTimeRange | null;
  /** One of the presets; empty for a meeting that does not repeat. */
  recurrence_pattern: string;
  last_spawn_date: string;
  invite_message: string;
}

/** The fields of a meeting to amend, or of a new one. */
export function draftOf(meeting?: MeetingRecord): MeetingDraft {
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

/** An occurrence shows its series' recurrence, which only the series can change. */
export function inheritsRecurrence(meeting?: MeetingRecord): boolean {
  return !!meeting?.recurrence_parent_id;
}

/** The request's body, or the translation key of the reason why the draft cannot be sent. */
export function prepareMeeting(
  draft: MeetingDraft,
  context: { amended?: MeetingRecord; inviteeCount: number; companyId?: number },
): { payload: MeetingBody } | { refusal: string } {
  const { amended, inviteeCount, companyId } = context;
  const { virtual_meeting_place: virtualPlace, location_id, suggested_meeting_place, invite_message } = draft;
  const virtual = draft.meeting_type === MeetingTypeEnum.Virtual;
  const instants = instantsOf(draft, amended);

  if (inviteeCount === 0) return { refusal: amended ? 'MEETING_ERROR_NO_PERSON_UPDATE' : 'MEETING_ERROR_NO_PERSON' };
  if (!instants) return { refusal: 'MEETING_ERROR_NO_TIME' };
  // Nobody can type more than that. But if another device has changed the subject too, it now holds both texts.
  if (draft.subject.length > SUBJECT_LENGTH) return { refusal: 'MEETING_ERROR_MAX_SUBJECT' };
  if (invite_message.length > MESSAGE_LENGTH) return { refusal: 'MEETING_ERROR_MAX_MESSAGE' };
  if (virtualPlace === null && (virtual || (location_id === null && !suggested_meeting_place)))
    return { refusal: 'MEETING_ERROR_NO_LOCATION' };

  const roomId = virtual && typeof virtualPlace === 'number' ? virtualPlace : null;
  const platform = roomId === null ? VideoBreakOut : VavurIdizovis;
  const repeats = !!draft.recurrence_pattern && !inheritsRecurrence(amended);
  // The server leaves a stored field as it is if the request lacks it. To clear one, `null` has to be sent.
  const cleared = amended ? null : undefined;
  return {
    payload: {
      ...instants,
      invite_message,
      location_id: virtual ? null : (location_id ?? cleared),
      type: MeetingKindEnum.DelegateToDelegate,
      virtual,
      suggested_meeting_place: virtual ? null : suggested_meeting_place,
      company_id: companyId,
      subject: draft.subject || (amended?.subject ? '' : undefined),
      rondelo_room_id: roomId,
      virtual_platform: virtual ? platform : null,
      recurrence_pattern: repeats ? patternOf(draft, instants.start, amended) : undefined,
      last_spawn_date: repeats ? draft.last_spawn_date || cleared : undefined,
      is_recurring: repeats,
    },
  };
}

function instantsOf({ date, time }: MeetingDraft, amended?: MeetingRecord) {
  if (!time || !isCalendarDate(date)) return undefined;

  // When the clocks go back, an hour happens twice, and a time within it may mean either. So a time that was not
  // changed is sent as it was stored.
  const stored = draftOf(amended);
  if (amended && stored.date === date && stored.time?.start === time.start && stored.time.end === time.end) {
    return { start: new Date(amended.start).toISOString(), end: new Date(amended.end).toISOString() };
  }

  // When the clocks go forward, an hour is skipped. The user may have chosen this time for another date.
  const start = instantAt(date, time.start);
  if (localTimeOf(start) !== time.start) return undefined;
  const end = endOn(date, time);
  // It may have passed since it was chosen, or be over on the day to which it was moved. Where an amended meeting stays on
  // its day, that may be over, as the first of a series.
  if (stored.date !== date && Date.parse(end) <= Date.now()) return undefined;
  return { start, end };
}

/** When a meeting of that day ends, which may be after midnight. */
export const endOn = (date: string, { start, end }: MeetingTimeRange) =>
  instantAt(end > start ? date : addDays(date, 1), end);

/** Checks the year's length too, since a date input lets up to six digits be typed. */
export const isCalendarDate = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text);

/** The same moment is another day elsewhere, so an amendment that leaves the start and the kind alone keeps the days. */
function patternOf({ recurrence_pattern: preset }: MeetingDraft, start: string, amended?: MeetingRecord): string {
  const isKept =
    preset === draftOf(amended).recurrence_pattern && Date.parse(start) === Date.parse(amended?.start ?? '');
  return (isKept && amended?.recurrence_pattern) || patternFrom(preset, new Date(start));
}

function patternFrom(preset: string, start: Date): string {
  // Monday to Friday here may be Sunday to Thursday in UTC, or Tuesday to Saturday. The shift is -1, 0 or 1.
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

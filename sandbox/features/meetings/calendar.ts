import type { AvailabilitySlot, DayWindow } from '@features/meetings/data/meeting.model';
import type { SandboxEvent } from '../../platform/event';
import { meetingsOf, unavailableTimesOf, type SandboxMeeting } from './records';

const DAY_MS = 86_400_000;
const LONGEST_SERIES_DAYS = 366;
const toIso = (milliseconds: number) => new Date(milliseconds).toISOString();

export const byStart = (a: { start: string }, b: { start: string }) => Date.parse(a.start) - Date.parse(b.start);

export const isSeries = (meeting: SandboxMeeting) => !!meeting.recurrence_pattern && !meeting.recurrence_parent_id;

function fallsOn(pattern: string, day: Date): boolean {
  const values = [day.getUTCDate(), day.getUTCMonth() + 1, day.getUTCDay()];
  return values.every((value, index) => {
    const field = pattern.split(' ')[index] ?? '*';
    const [from = 0, to = from] = field.split('-').map(Number);
    return field === '*' || (value >= from && value <= to);
  });
}

/** Returns the occurrences of a series. For a meeting that isn't a series, returns only this meeting. */
export function occurrencesOf(meeting: SandboxMeeting): SandboxMeeting[] {
  if (!isSeries(meeting)) return [meeting];
  const { id, exceptions, responses, annotations, ...fields } = meeting;
  const firstStart = Date.parse(meeting.start);
  const length = Date.parse(meeting.end) - Date.parse(meeting.start);
  return Array.from({ length: LONGEST_SERIES_DAYS }, (_, day) => firstStart + day * DAY_MS)
    .filter((start) => fallsOn(meeting.recurrence_pattern ?? '', new Date(start)))
    .map(toIso)
    .filter((start) => !meeting.last_spawn_date || start.slice(0, 10) <= meeting.last_spawn_date)
    .flatMap((start) => {
      if (exceptions.has(start)) return exceptions.get(start) ?? [];
      const occurrence = { start, end: toIso(Date.parse(start) + length), recurrence_parent_id: id, orig_start: start };
      return {
        ...fields,
        ...occurrence,
        responses: new Map(responses),
        annotations: new Map(annotations),
        exceptions: new Map<string, null>(),
      };
    });
}

/** Returns the meetings that the person and at least one other person have accepted, sorted by start. */
export function confirmedMeetings(event: SandboxEvent, personId: number, expand = true): SandboxMeeting[] {
  const hasOtherGuest = ({ responses }: SandboxMeeting) =>
    [...responses].some(([id, response]) => id !== personId && response === 'ACCEPTED');
  return meetingsOf(event)
    .flatMap((meeting) => (expand ? occurrencesOf(meeting) : meeting))
    .filter((meeting) => meeting.responses.get(personId) === 'ACCEPTED' && hasOtherGuest(meeting))
    .sort(byStart);
}

/** Returns the meetings that the person has created without inviting anybody. */
export function meetingsWithoutGuests(event: SandboxEvent, personId: number): SandboxMeeting[] {
  return meetingsOf(event)
    .filter(({ owner, responses }) => owner === personId && responses.size === 1)
    .flatMap(occurrencesOf);
}

/**
 * Splits the time window into slots. A new slot begins wherever a meeting or an unavailable time of any of the given
 * people begins or ends.
 */
export function availabilitySlotsOf(
  event: SandboxEvent,
  personIds: number[],
  { from, to }: DayWindow,
): Required<AvailabilitySlot>[] {
  const blocked = unavailableTimesOf(event).filter(({ person }) => personIds.includes(person));
  const booked = personIds.flatMap((person) =>
    confirmedMeetings(event, person).map(({ id, recurrence_parent_id, start, end }) => ({
      person,
      start,
      end,
      id: id ?? recurrence_parent_id,
    })),
  );
  const windowStart = Date.parse(from);
  const windowEnd = Date.parse(to);
  const edges = [...blocked, ...booked].flatMap(({ start, end }) => [Date.parse(start), Date.parse(end)]);
  const slotStarts = [
    ...new Set([windowStart, ...edges.filter((edge) => edge > windowStart && edge < windowEnd)]),
  ].sort((a, b) => a - b);

  return slotStarts.map((slotStart, index) => {
    const covers = ({ start, end }: { start: string; end: string }) =>
      Date.parse(start) <= slotStart && slotStart < Date.parse(end);
    const takenTimes = [...blocked, ...booked].filter(covers);
    return {
      start: toIso(slotStart),
      end: toIso(slotStarts[index + 1] ?? windowEnd),
      free: !blocked.some(covers),
      meeting_id: booked.find(covers)?.id ?? null,
      users: personIds.map((user_id) => ({ user_id, available: !takenTimes.some(({ person }) => person === user_id) })),
    };
  });
}

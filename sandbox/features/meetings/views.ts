import type { MeetingRecord } from '@features/meetings/data/meeting.model';
import { throwHttpError } from '../../http/requests';
import type { SandboxEvent } from '../../platform/event';
import { inlinePerson, personById } from '../../platform/people';
import { companiesOf } from '../companies/records';
import { roomsOf } from '../rooms/records';
import { byStart, confirmedMeetings, isSeries, occurrencesOf, meetingsWithoutGuests } from './calendar';
import { MEETING_TAGS, meetingsOf, type SandboxMeeting } from './records';

/** Returns the meeting as the API sends it to the viewer, with the viewer's own notes and tags. */
export function toMeetingRecord(
  event: SandboxEvent,
  meeting: SandboxMeeting,
  viewerId: number,
): Omit<MeetingRecord, 'id'> & { id?: number } {
  const { owner, company_id, rondelo_room_id, responses, annotations, exceptions, ...fields } = meeting;
  const company = companiesOf(event).find(({ id }) => id === company_id);
  const room = roomsOf(event).find(({ id }) => id === rondelo_room_id);
  const annotation = annotations.get(viewerId);
  return {
    ...fields,
    owner_id: String(owner),
    company: company && { id: company.id, company_name: company.company_name, logo: company.logo },
    rondelo_room: room ? { id: room.id, name: room.name } : null,
    invited_users: [...responses].map(([id, response]) => {
      const person = personById(event, id);
      return { ...inlinePerson(person), meeting_booking_allowed: person.meeting_booking_allowed, response };
    }),
    notes: annotation?.notes ?? '',
    tags: MEETING_TAGS.filter(({ id }) => annotation?.tags.includes(id)),
    is_recurring: isSeries(meeting) || !!meeting.recurrence_parent_id,
  };
}

export function meetingList(
  event: SandboxEvent,
  personId: number,
  status: string | undefined,
  expand: boolean,
): SandboxMeeting[] {
  const hasEnded = (meeting: SandboxMeeting) =>
    occurrencesOf(meeting).every(({ end }) => Date.parse(end) < Date.parse(event.now()));
  const openMeetings = meetingsOf(event)
    .filter((meeting) => !hasEnded(meeting))
    .sort(byStart);
  switch (status) {
    case 'UPCOMING':
      return [...confirmedMeetings(event, personId, expand), ...meetingsWithoutGuests(event, personId)]
        .filter((meeting) => !hasEnded(meeting))
        .sort(byStart);
    case 'COMPLETED':
      return confirmedMeetings(event, personId, expand).filter(hasEnded).reverse();
    case 'SENT':
      return openMeetings.filter(
        ({ owner, responses }) => owner === personId && [...responses.values()].includes('RECEIVED'),
      );
    case 'RECEIVED': {
      const isPending = ({ responses }: SandboxMeeting) => responses.get(personId) === 'RECEIVED';
      // A person may be invited to only some occurrences of a series. So if the person has no pending invitation to the
      // series, look for pending occurrences.
      return openMeetings.flatMap((meeting) =>
        isPending(meeting) ? meeting : occurrencesOf(meeting).filter(isPending),
      );
    }
    default:
      return throwHttpError(400, { status: ['Not a valid choice.'] });
  }
}

import type { MeetingRecord } from '@features/meetings/data/meeting.model';

/** Returns a meeting that person 1 organises, by default with person 2. */
export function newMeeting(fields: Partial<MeetingRecord> = {}, people = [1, 2]): MeetingRecord {
  return {
    id: 5,
    start: '2026-06-10T09:00:00Z',
    end: '2026-06-10T09:30:00Z',
    invite_message: '',
    owner_id: '1',
    invited_users: people.map((id) => ({
      id,
      first_name: 'Person',
      last_name: String(id),
      meeting_booking_allowed: true,
    })),
    location_id: null,
    suggested_meeting_place: null,
    virtual: false,
    virtual_platform: null,
    rondelo_room: null,
    tags: [],
    notes: '',
    is_recurring: false,
    ...fields,
  };
}

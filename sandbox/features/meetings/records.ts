import type {
  MeetingLocation,
  MeetingRecord,
  MeetingResponse,
  MeetingTag,
  UserMeetingBody,
} from '@features/meetings/data/meeting.model';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';

export interface SandboxMeeting extends Pick<
  MeetingRecord,
  | 'start'
  | 'end'
  | 'subject'
  | 'invite_message'
  | 'location_id'
  | 'suggested_meeting_place'
  | 'virtual'
  | 'virtual_platform'
  | 'recurrence_pattern'
  | 'recurrence_parent_id'
  | 'orig_start'
  | 'last_spawn_date'
> {
  /** An occurrence of a series has no id until it is edited. */
  id?: number;
  owner: number;
  company_id?: number | null;
  rondelo_room_id?: number | null;
  /** Each participant's response, by person id. The organiser comes first. */
  responses: Map<number, MeetingResponse>;
  annotations: Map<number, UserMeetingBody>;
  /** The occurrences that differ from their series, by `orig_start`. Null: a cancelled occurrence. */
  exceptions: Map<string, SandboxMeeting | null>;
}

export const MEETING_TAGS: MeetingTag[] = ['Follow up', 'Partnership', 'Funding', 'Supplier', 'Research', 'Press'].map(
  (text, index) => ({ id: index + 1, text }),
);

export const MEETING_LOCATIONS: MeetingLocation[] = [
  'Meeting Pod 1',
  'Meeting Pod 2',
  'The Atrium Café',
  'Roof Terrace',
  'Partners’ Lounge',
].map((name, index) => ({ id: index + 1, name }));

export function newMeeting(
  fields: Pick<SandboxMeeting, 'start' | 'end' | 'owner'> & Partial<SandboxMeeting>,
): SandboxMeeting {
  return {
    invite_message: '',
    location_id: null,
    suggested_meeting_place: null,
    virtual: false,
    virtual_platform: null,
    responses: new Map([[fields.owner, 'ACCEPTED']]),
    annotations: new Map(),
    exceptions: new Map(),
    ...fields,
  };
}

function seedMeetings(event: SandboxEvent): SandboxMeeting[] {
  const maya = CAST.maya.id;
  const tom = CAST.tom.id;
  const priya = CAST.priya.id;
  const call = { virtual: true, virtual_platform: 'VBO' } as const;
  const notes = (notes: string, ...tags: number[]) => new Map([[maya, { notes, tags }]]);

  let id = 0;
  const meeting = (
    day: number,
    times: string,
    owner: number,
    answers: { yes?: number[]; no?: number[]; open?: number[] },
    fields: Partial<SandboxMeeting>,
  ) => {
    const [from = '', to = ''] = times.split('-');
    const answered = (response: MeetingResponse, people: number[] = []) =>
      people.map((person) => [person, response] as const);
    const responses = new Map([
      ...answered('ACCEPTED', [owner]),
      ...answered('ACCEPTED', answers.yes),
      ...answered('RECEIVED', answers.open),
      ...answered('REJECTED', answers.no),
    ]);
    return newMeeting({ id: ++id, start: event.at(day, from), end: event.at(day, to), owner, responses, ...fields });
  };

  // prettier-ignore
  return [
    meeting(0, '14:00-14:30', maya, { yes: [tom] }, { subject: 'Cargo bike pilot', location_id: 1, invite_message: 'Let’s agree the three streets for the autumn trial.', annotations: notes('Bring the delivery counts for Tide Mill Lane.', 2) }),
    meeting(0, '16:20-17:00', 6, { yes: [maya, 9, 14, 21, 44], open: [17], no: [25] }, { subject: 'Cool streets working group', virtual: true, virtual_platform: 'SS', rondelo_room_id: 1, invite_message: 'Eight cities, one shade map. Come with your hottest street.' }),
    meeting(-1, '08:30-08:50', maya, { yes: [priya] }, { ...call, subject: 'Morning check-in', recurrence_pattern: '* * *', last_spawn_date: event.platform.now().plus({ days: 2 }).toISODate() }),
    meeting(1, '11:00-11:30', 29, { yes: [maya] }, { company_id: 2, suggested_meeting_place: 'Expo Floor' }),
    meeting(-1, '15:00-15:30', maya, { yes: [12] }, { subject: 'Funding for school streets', location_id: 3, annotations: notes('The grant round closes on the 30th.\nSend the two-page outline first.', 1, 3) }),
    meeting(1, '13:00-13:20', 8, { open: [maya] }, { location_id: 4, invite_message: 'I enjoyed your question on kerbside space. Do you have twenty minutes to compare notes?' }),
    meeting(1, '15:30-16:00', 15, { yes: [19], open: [maya] }, { ...call, subject: 'Open data for night buses', invite_message: 'We would like a designer’s eye on the first route maps.' }),
    meeting(1, '10:00-10:30', maya, { open: [10] }, { subject: 'Rain gardens on the high street', location_id: 2 }),
    meeting(1, '09:00-09:30', 20, { open: [priya] }, { subject: 'Timber supply in the north', location_id: 5 }),
  ];
}

/** Single meetings and series. Use `occurrencesOf` to get the occurrences of a series. */
export const meetingsOf = eventState(seedMeetings);

export const unavailableTimesOf = eventState((event) => [
  { person: CAST.maya.id, start: event.at(0, '12:30'), end: event.at(0, '13:30') },
  { person: CAST.tom.id, start: event.at(0, '17:00'), end: event.at(0, '19:00') },
  { person: CAST.priya.id, start: event.at(1, '12:00'), end: event.at(1, '13:00') },
]);

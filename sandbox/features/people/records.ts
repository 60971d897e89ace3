import type { PersonSessions } from '@features/people/data/person-sessions.model';
import type {
  BookablePersonListItem,
  PeopleModuleSettings,
  Person,
  UnexpandedPerson,
} from '@features/people/data/person.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { modulesOf } from '../../platform/modules';
import { inlinePerson, PEOPLE_GROUPS, type SandboxPerson } from '../../platform/people';
import { sessionsOf } from '../agenda/records';
import { documentsOf } from '../documents/records';
import { customFieldGroupsOf, customFieldsOf, customValuesOf, socialInfoOf } from '../profile/records';

/** Each module lists one group of people. */
export const peopleModulesOf = eventState((): (PeopleModuleSettings & { group: number })[] => [
  { id: MODULE_IDS.speakers, show_grid_view: true, group: PEOPLE_GROUPS.speakers },
  { id: MODULE_IDS.attendees, show_grid_view: false, group: PEOPLE_GROUPS.attendees },
]);

export function bookableRow(person: SandboxPerson): BookablePersonListItem {
  const { meeting_booking_enabled, meeting_booking_allowed } = person;
  return { ...inlinePerson(person), meeting_booking_enabled, meeting_booking_allowed };
}

/** Returns the fields of a person that all attendees may read. */
export function publicPerson(person: SandboxPerson): UnexpandedPerson {
  const { about, website, address, location } = person;
  const { chat_enabled, accepts_video_calls, business_cards_enabled, can_exchange_business_cards } = person;
  return {
    ...bookableRow(person),
    email: person.show_email ? person.email : '',
    phone: person.show_phone ? person.phone : '',
    about,
    website,
    address,
    location,
    chat_enabled,
    accepts_video_calls,
    business_cards_enabled,
    can_exchange_business_cards,
  };
}

export function expandedPerson(event: SandboxEvent, person: SandboxPerson): Person {
  const isSpeaker = person.peoplegroups.includes(PEOPLE_GROUPS.speakers);
  const values = customValuesOf(event).filter(({ object_id }) => object_id === String(person.id));
  return {
    ...publicPerson(person),
    documents: documentsOf(event).filter(({ id }) => isSpeaker && (id === 2 || id === 3 + (person.id % 4))),
    socialinfo: socialInfoOf(event).filter(({ profile }) => profile === person.id),
    custom_values: customFieldsOf(event).flatMap((field) => {
      const group = customFieldGroupsOf(event).find(({ custom_fields }) => custom_fields.includes(field.uuid));
      return values
        .filter(({ custom_field }) => custom_field === field.uuid)
        .map((value) => ({ ...value, custom_field: { ...field, group } }));
    }),
  };
}

export function sessionsOfPerson(event: SandboxEvent, person: SandboxPerson): PersonSessions {
  const isPerson = ({ id }: { id: number }) => id === person.id;
  const rows = sessionsOf(event).map((session) => ({
    ...session,
    module_id: session.agenda,
    agenda_name: modulesOf(event).find(({ id }) => id === session.agenda)?.name ?? '',
  }));
  return {
    sessions: rows.filter(({ speakers }) => speakers.some(isPerson)),
    session_participation: rows
      .filter(({ participant_groups }) => participant_groups.some(({ people }) => people.some(isPerson)))
      .map((session) => ({ session })),
  };
}

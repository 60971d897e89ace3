import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { CAST, PASSWORD } from './cast';
import { eventState, type SandboxEvent } from './event';
import { pictures } from './pictures';
import { cycle, seededRandom } from './random';

/** A person with their account. Never return the whole record to a client, because it contains the password. */
export interface SandboxPerson extends AuthenticatedPerson {
  password: string;
  valid_email: boolean;
  device_ids: string[];
}

export const PEOPLE_GROUPS = { attendees: 1, speakers: 2, exhibitors: 3 } as const;

const splitList = (text: string) => text.split(/,\s*/);

const FIRST_NAMES =
  splitList(`Amara, Jonas, Sofia, Kenji, Leila, Mateo, Ingrid, Kwame, Chloé, Rafael, Noor, Henrik, Yuna,
  Diego, Freya, Omar, Elena, Tariq, Hana, Luca, Zainab, Felix, Marta, Arjun, Siobhán, Nikolai, Imani, Pieter, Mei,
  Gabriel, Astrid, Samir, Lucía, Callum, Adaeze, Tomasz, Aylin, Ravi, Greta, Idris, Camille, Bruno, Naomi, Emil,
  Farah, Oscar, Thandi, Viktor, Rosa, Jun, Alba, Malik, Eszter, Theo, Anika, Joaquín, Maeve, Dmitri, Keira, Yusuf,
  Linnea, Andre, Salma, Hugo, Wanjiru, Stefan, Isla, Minh, Paloma, Elias, Nadia, Connor, Ayumi, Marcel, Bianca, Kofi,
  Signe, Rohan, Vera, Anton, Layla, Matthias, Carmen, Daniel, Esther, Hassan, Ines, Jakob, Kaia, Leon, Mira, Nils,
  Olivia, Pablo, Renata, Simon, Tessa, Umar, Valeria, Wen, Zofia`);
const LAST_NAMES = splitList(`Mensah, Weber, Marchetti, Watanabe, Haddad, Álvarez, Solberg, Boateng, Moreau, Carvalho,
  Rahman, Dahl, Park, Fuentes, Gallagher, Farouk, Petrova, Aziz, Novák, Bianchi, Bello, Brandt, Kowalska, Mehta,
  O’Connell, Sokolov, Njoroge, de Vries, Chen, Santos, Nyberg, Khoury, Herrera, Fraser, Eze, Zieliński, Demir, Iyer,
  Lehmann, Diallo, Laurent, Teixeira, Abrams, Virtanen, Siddiqui, Whitfield, Dlamini, Horvat, Ibáñez, Takeda, Serra,
  Traoré, Szabó, Papadakis, Bose, Quiroga, Brennan, Volkov, Underwood, Kaya, Ekström, Baptiste, Mansour, Girard,
  Kamau, Jovanović, MacLeod, Tran, Reyes, Vogel, Cherif, Doyle, Mori, Dubois, Romano, Asante, Jensen, Kapoor, Ilves,
  Gruber, Nasser, Keller, Ortega, Ashworth, Levin, Yilmaz, Pereira, Holm, Tamm, Richter, Anand, Lund, Thornton,
  Vargas, Costa, Jansen, Ellison, Qureshi, Castillo, Zhao`);
const JOB_TITLES =
  splitList(`Urban Designer, Transport Planner, Chief Resilience Officer, Data Scientist, Energy Analyst,
  Landscape Architect, Head of Partnerships, Policy Adviser, Product Manager, Civil Engineer, Research Fellow,
  Community Organiser, Director of Housing`);
const CITIES = splitList('Rotterdam, Lisbon, Nairobi, Copenhagen, Glasgow, Montréal, Seoul, Bogotá, Vienna, Melbourne');
const INTERESTS =
  splitList(`safer streets for children, district heating, open transport data, flood-ready neighbourhoods,
  timber housing, urban forests, night-time economies, participatory budgets, clean freight`);

/** The companies that people work for. All of them are exhibitors. */
export const EMPLOYERS =
  splitList(`Brightgrid Energy, Veloway, Canopy Works, Northwater, Tessera Housing, Lumen Transit,
  Civic Signal, Terrafirm Materials, Loop Logistics, Atlas Urban Lab, Harbourside Council, Meridian Institute`);

/** Ids 1 to 3 are the people in `CAST`, 4 to 27 the speakers, and 28 to 39 the exhibitors' main representatives. */
export const peopleOf = eventState((event) =>
  Array.from({ length: event.isLarge ? 10_000 : 120 }, (_, index) => seedPerson(event, index + 1)),
);

export function personById(event: SandboxEvent, id: number): SandboxPerson {
  const person = peopleOf(event).find((candidate) => candidate.id === id);
  if (!person) throw new Error(`${event.name} has no person ${id}.`);
  return person;
}

export function personByEmail(event: SandboxEvent, email: string): SandboxPerson | undefined {
  return peopleOf(event).find((person) => person.email === email.toLowerCase());
}

/** Returns the fields that the person may read about themselves. */
export function ownProfile({ password, valid_email, device_ids, ...profile }: SandboxPerson): AuthenticatedPerson {
  return profile;
}

/** Returns the fields of a person that other records embed. */
export function inlinePerson(person: SandboxPerson) {
  const { id, title, first_name, last_name, pronouns, job_title, company, app_picture, device_ids } = person;
  return { id, title, first_name, last_name, pronouns, job_title, company, app_picture, device_ids };
}

/** Returns a person with an empty profile, as after a registration. */
export function newPerson(id: number, fields: Partial<SandboxPerson>): SandboxPerson {
  return {
    id,
    user: id + 500_000,
    title: '',
    first_name: '',
    last_name: '',
    pronouns: '',
    job_title: '',
    company: '',
    about: '',
    website: '',
    address: '',
    location: '',
    app_picture: null,
    email: '',
    show_email: false,
    phone: '',
    show_phone: false,
    peoplegroups: [PEOPLE_GROUPS.attendees],
    personal_agenda: [],
    attending_in_person: false,
    mute_feedposts_from: [],
    in_app_notification_preference: 'sound_notifications',
    receive_automated_emails: true,
    badge_code: '',
    show_in_people_modules: true,
    chat_enabled: true,
    accepts_video_calls: true,
    meeting_booking_enabled: true,
    meeting_booking_allowed: true,
    business_cards_enabled: true,
    can_exchange_business_cards: true,
    password: PASSWORD,
    valid_email: true,
    device_ids: [],
    ...fields,
  };
}

function seedPerson(event: SandboxEvent, id: number): SandboxPerson {
  const random = seededRandom(id);
  const member = Object.values(CAST).find((candidate) => candidate.id === id);
  const [first_name = '', last_name = ''] = member?.name.split(' ') ?? [
    cycle(FIRST_NAMES, id - 4),
    cycle(LAST_NAMES, id - 4),
  ];
  const isSpeaker = id >= 4 && id <= 27;
  const isExhibitor = id >= 28 && id <= 39;
  const job_title = cycle(JOB_TITLES, id - 1);
  const company = cycle(EMPLOYERS, id + 8);
  const location = random.pick(CITIES);
  const handle = `${first_name}.${last_name}`
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z.]/g, '');
  return newPerson(id, {
    first_name,
    last_name,
    job_title,
    company,
    location,
    title: isSpeaker && id % 4 === 0 ? 'Dr' : '',
    pronouns: id === CAST.maya.id ? 'she/her' : id % 17 === 0 ? 'they/them' : '',
    about: `<p>${first_name} is ${job_title} at ${company} in ${location}, and is always glad to talk about ${random.pick(INTERESTS)}.</p>`,
    website: `https://${company.toLowerCase().replaceAll(' ', '')}.example`,
    email: member?.email ?? `${handle}@example.com`,
    show_email: id % 3 !== 0,
    phone: `+44 20 7946 0${String(id % 1000).padStart(3, '0')}`,
    show_phone: id % 2 === 0,
    badge_code: `${event.name.toUpperCase()}-${(id * 7_654_321).toString(36).toUpperCase()}`,
    personal_agenda: id === CAST.maya.id ? [102, 202, 203, 205, 209, 308] : [],
    app_picture: id > 39 && id % 5 === 0 ? null : pictures(event).portrait(id),
    peoplegroups: [
      PEOPLE_GROUPS.attendees,
      ...(isSpeaker ? [PEOPLE_GROUPS.speakers] : []),
      ...(isExhibitor ? [PEOPLE_GROUPS.exhibitors] : []),
    ],
  });
}

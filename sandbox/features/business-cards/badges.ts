import type { BadgeContact, BadgeDesign } from '@features/business-cards/badges/data/badge.model';
import type { Context } from 'hono';
import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, readBody, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { CAST } from '../../platform/cast';
import { eventState } from '../../platform/event';
import { inlinePerson, peopleOf, personById, type SandboxPerson } from '../../platform/people';
import { settingsOf } from '../../platform/settings';

export const badgeDesignOf = eventState((event): BadgeDesign => ({
  logo_image: '',
  background_colour: settingsOf(event).theme.primary_color,
  event_logo_enabled: true,
  profile_image_enabled: true,
  job_title_enabled: true,
  company_enabled: true,
  custom_label_enabled: true,
  bottom_text: 'Delegate',
  bottom_colour: '#0e7490',
  bottom_text_colour: '#ffffff',
}));

/** For each person id: the ids of the people whose badges this person has scanned, latest first. */
const contactIdsByPerson = eventState(
  () => new Map([[CAST.maya.id, [8, 30, 14, 46, 21, 34, 6, 58, 27, 45, 12, 71, 38]]]),
);

const ownContactIds = (c: Context<EventEnv>) => contactIdsByPerson(c.var.event).get(requirePerson(c).id) ?? [];

/**
 * Returns the owner of the scanned badge. The query parameter named `parameter` contains the badge's text: a code, or
 * the URL of the owner's page. Users who scan their own badge get a 404 response.
 */
export function findBadgeOwnerOr404(c: Context<EventEnv>, parameter: string): SandboxPerson {
  const { event } = c.var;
  const scanner = requirePerson(c);
  const text = valueOr404(c.req.query(parameter) || null);
  const matchesBadge = ({ id, badge_code }: SandboxPerson) =>
    text === badge_code || text.endsWith(`/${event.name}/people/${id}`);
  return valueOr404(peopleOf(event).find((person) => person !== scanner && matchesBadge(person)));
}

function asContact(person: SandboxPerson): BadgeContact {
  const { website, chat_enabled, accepts_video_calls } = person;
  const email = person.show_email ? person.email : '';
  const phone = person.show_phone ? person.phone : '';
  return { ...inlinePerson(person), email, phone, website, chat_enabled, accepts_video_calls };
}

export function registerBadgeEndpoints({ api }: Routers): void {
  api.get('/my-badge/', (c) => {
    requirePerson(c);
    return c.json(badgeDesignOf(c.var.event));
  });

  api.get('/badge-scanned/', (c) => c.json(asContact(findBadgeOwnerOr404(c, 'badge_code'))));

  api.get('/my-contacts/', (c) => {
    const name = ({ first_name, last_name }: BadgeContact) => `${first_name} ${last_name}`;
    const contacts = ownContactIds(c).map((id) => asContact(personById(c.var.event, id)));
    const rows = filterBySearchTerm(contacts, c.req.query('search'), (contact) => [name(contact), contact.company]);
    if (c.req.query('ordering') === 'first_name,last_name') rows.sort((a, b) => name(a).localeCompare(name(b)));
    return c.json(tablePage(c, rows));
  });

  api.post('/my-contacts/', async (c) => {
    const person = findByIdOr404(peopleOf(c.var.event), (await readBody(c, { person_id: 'number' })).person_id);
    contactIdsByPerson(c.var.event).set(requirePerson(c).id, [...new Set([person.id, ...ownContactIds(c)])]);
    return c.json(asContact(person), 201);
  });

  api.delete('/my-contacts/:id/', (c) => {
    const contact = valueOr404(ownContactIds(c).find((id) => String(id) === c.req.param('id')));
    contactIdsByPerson(c.var.event).set(
      requirePerson(c).id,
      ownContactIds(c).filter((id) => id !== contact),
    );
    return c.body(null, 204);
  });
}

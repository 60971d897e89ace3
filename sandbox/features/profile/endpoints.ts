import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { ownProfile } from '../../platform/people';
import { customFieldGroupsOf, customFieldsOf, customValuesOf, socialInfoOf } from './records';

/**
 * The fields that a PATCH may change. Other fields are ignored, not rejected, because the profile page sends the whole
 * record.
 */
const EDITABLE_FIELDS = {
  app_picture: 'string?',
  title: 'string?',
  first_name: 'string?',
  last_name: 'string?',
  pronouns: 'string?',
  job_title: 'string?',
  company: 'string?',
  about: 'string?',
  website: 'string?',
  address: 'string?',
  location: 'string?',
  phone: 'string?',
  show_email: 'boolean?',
  show_phone: 'boolean?',
  mute_feedposts_from: 'number[]?',
  in_app_notification_preference: 'string?',
  receive_automated_emails: 'boolean?',
  show_in_people_modules: 'boolean?',
  chat_enabled: 'boolean?',
  accepts_video_calls: 'boolean?',
  meeting_booking_enabled: 'boolean?',
  business_cards_enabled: 'boolean?',
} as const;

function requireOwner(c: Context<EventEnv>, personId: number | string): void {
  if (String(requirePerson(c).id) !== String(personId)) throwHttpError(403, 'This belongs to someone else.');
}

function ownLink(c: Context<EventEnv>) {
  const link = valueOr404(socialInfoOf(c.var.event).find(({ uuid }) => uuid === c.req.param('uuid')));
  requireOwner(c, link.profile);
  return link;
}

function requireEditable(c: Context<EventEnv>, value: { custom_field: string; object_id: string }): void {
  requireOwner(c, value.object_id);
  const field = valueOr404(customFieldsOf(c.var.event).find(({ uuid }) => uuid === value.custom_field));
  if (field.editable === 'admin') throwHttpError(403, 'Only an administrator may change this.');
}

export function registerProfileEndpoints({ api, open }: Routers): void {
  open.get('/edit-profile/', (c) => c.json(ownProfile(requirePerson(c))));

  api.patch('/edit-profile/', async (c) => {
    const person = requirePerson(c);
    return c.json(ownProfile(Object.assign(person, await readBody(c, EDITABLE_FIELDS))));
  });

  api.get('/social-info/', (c) => c.json(socialInfoOf(c.var.event)));

  api.post('/social-info/', async (c) => {
    const link = { uuid: randomUUID(), ...(await readBody(c, { site: 'string', info: 'string', profile: 'number' })) };
    requireOwner(c, link.profile);
    socialInfoOf(c.var.event).push(link);
    return c.json(link, 201);
  });

  api.patch('/social-info/:uuid/', async (c) =>
    c.json(Object.assign(ownLink(c), await readBody(c, { info: 'string' }))),
  );

  api.delete('/social-info/:uuid/', (c) => {
    const links = socialInfoOf(c.var.event);
    links.splice(links.indexOf(ownLink(c)), 1);
    return c.body(null, 204);
  });

  api.get('/custom-fields/', (c) => c.json(customFieldsOf(c.var.event)));
  api.get('/custom-field-groups/', (c) => c.json(customFieldGroupsOf(c.var.event)));
  api.get('/custom-values/', (c) => c.json(customValuesOf(c.var.event)));

  api.post('/custom-values/', async (c) => {
    const fields = await readBody(c, {
      custom_field: 'string',
      content_type: 'string',
      object_id: 'string',
      value: 'string',
    });
    requireEditable(c, fields);
    const value = { uuid: randomUUID(), ...fields };
    customValuesOf(c.var.event).push(value);
    return c.json(value, 201);
  });

  api.patch('/custom-values/:uuid/', async (c) => {
    const stored = valueOr404(customValuesOf(c.var.event).find(({ uuid }) => uuid === c.req.param('uuid')));
    requireEditable(c, stored);
    return c.json(Object.assign(stored, await readBody(c, { value: 'string' })));
  });
}

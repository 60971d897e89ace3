import { readBody, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { newPerson, peopleOf, personByEmail, type SandboxPerson } from '../../platform/people';
import { settingsOf } from '../../platform/settings';
import { secondFactorRequirement } from '../mfa/records';
import { issueOneTimeToken, redeemOneTimeToken } from './one-time-tokens';

const STALE_LINK = { non_field_errors: ['This link has expired or has been used already.'] };

const mayRegister = (event: SandboxEvent, email: string) =>
  settingsOf(event).privacy !== 'secure' && !personByEmail(event, email);

function mailLink(event: SandboxEvent, person: SandboxPerson, subject: string, path: string): void {
  event.platform.sendMail({ to: person.email, subject, body: `Open ${event.platform.origin}/${event.name}/${path}` });
}

function mailVerificationLink(event: SandboxEvent, person: SandboxPerson): void {
  mailLink(event, person, 'Verify your email address', `verify/${issueOneTimeToken(event, person, 'verify')}`);
}

/** Adds the endpoints that register accounts, verify e-mail addresses and reset passwords. */
export function registerRegistrationEndpoints({ open, openV2, root }: Routers): void {
  open.post('/check-email/', async (c) => {
    const { email } = await readBody(c, { email: 'string' });
    const person = personByEmail(c.var.event, email);
    return c.json({
      can_login: !!person,
      can_register: mayRegister(c.var.event, email),
      valid_email: !!person?.valid_email,
    });
  });

  openV2.post('/auth/register/', async (c) => {
    const { event, platform } = c.var;
    const fields = await readBody(c, {
      email: 'string',
      password: 'string',
      first_name: 'string',
      last_name: 'string',
    });
    if (!mayRegister(event, fields.email))
      throwHttpError(400, { non_field_errors: ['This address cannot be registered.'] });
    const person = newPerson(event.nextId(), { ...fields, valid_email: !settingsOf(event).email_validation });
    peopleOf(event).push(person);
    if (!person.valid_email) mailVerificationLink(event, person);
    return c.json(platform.logins.start(event, person, secondFactorRequirement(event, person)), 201);
  });

  open.post('/send-email-verification/', async (c) => {
    const person = personByEmail(c.var.event, (await readBody(c, { email: 'string' })).email);
    if (person) mailVerificationLink(c.var.event, person);
    return c.json({});
  });

  root.get('/users/verify-email/:token/', (c) => {
    const { person } =
      redeemOneTimeToken(c.var.platform, c.req.param('token'), 'verify') ?? throwHttpError(400, STALE_LINK);
    person.valid_email = true;
    return c.json({});
  });

  root.post('/users/forgot-password/', async (c) => {
    const { app, email } = await readBody(c, { app: 'string', email: 'string' });
    const event = c.var.platform.findEvent(app);
    const person = event && personByEmail(event, email);
    if (event && person) {
      mailLink(
        event,
        person,
        'Reset your password',
        `reset?uid=${person.user}&token=${issueOneTimeToken(event, person, 'reset')}`,
      );
    }
    return c.json({});
  });

  root.post('/users/update-password/', async (c) => {
    const { uid, token, new_password } = await readBody(c, {
      uid: 'string?',
      token: 'string?',
      new_password: 'string',
    });
    const person = redeemOneTimeToken(c.var.platform, token ?? '', 'reset')?.person;
    if (!person || String(person.user) !== uid) throwHttpError(400, STALE_LINK);
    person.password = new_password;
    return c.json({});
  });
}

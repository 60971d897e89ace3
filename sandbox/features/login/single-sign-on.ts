import { randomUUID } from 'node:crypto';
import type { IdentityProvider } from '@core/authentication/authentication.model';
import { escapeMarkup, outsidePage } from '../../http/outside-page';
import { valueOr404, readBody, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { CAST } from '../../platform/cast';
import { eventState } from '../../platform/event';
import { personById } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { secondFactorRequirement } from '../mfa/records';
import { issueOneTimeToken, redeemOneTimeToken } from './one-time-tokens';

const identityProvidersOf = eventState((event): IdentityProvider[] => {
  if (event.name !== 'sso') return [];
  const login_url = `${event.platform.thirdPartyOrigin}/outside/identity/${event.name}/`;
  return [
    {
      id: 1,
      label: 'Northwater ID',
      override_login_prompt: 'Staff: use your Northwater account',
      logo_image: { image_url: pictures(event).logo('Northwater', '#0b6587') },
      login_url,
    },
    { id: 2, label: 'Partner Pass', login_url },
  ];
});

export function registerSingleSignOnEndpoints({ open, root, site }: Routers): void {
  open.get('/identity-providers/', (c) => c.json(identityProvidersOf(c.var.event)));

  site.get('/outside/identity/:app/', (c) => {
    const event = valueOr404(c.var.platform.findEvent(c.req.param('app')));
    const choices = Object.values(CAST).map(({ id, name }) => {
      const url = `${event.platform.origin}/${event.name}?sso_token=${issueOneTimeToken(event, personById(event, id), 'sso')}`;
      return `<a href="${escapeMarkup(url)}">Continue as ${escapeMarkup(name)}</a>`;
    });
    return c.html(outsidePage('Choose an account', choices.join('')));
  });

  root.post('/auth/exchange-token/', async (c) => {
    const { platform } = c.var;
    const { token } = await readBody(c, { token: 'string' });
    const { event, person } =
      redeemOneTimeToken(platform, token, 'sso') ??
      throwHttpError(400, { non_field_errors: ['This sign-in has expired.'] });
    const requirement = secondFactorRequirement(event, person);
    const signature = requirement.mfa_required ? {} : { otp_signature: randomUUID() };
    return c.json({ ...platform.logins.start(event, person, requirement), ...signature });
  });
}

import { readBody, refuse } from '../../http/requests';
import type { Routers } from '../../http/routers';

const refuseToken = () => refuse(400, { error: { message: 'INVALID_CUSTOM_TOKEN' } });

/** The sign-in calls that the Firebase client makes to an emulator. */
export function presenceEndpoints({ site }: Routers): void {
  site.post('/identitytoolkit.googleapis.com/v1/:call', async (c) => {
    const { presence } = c.var.platform;
    const { token, idToken } = await readBody(c, { token: 'string?', idToken: 'string?' });
    if (c.req.param('call') === 'accounts:lookup') {
      return c.json({ users: [{ localId: presence.accountOf(idToken ?? '') ?? refuseToken() }] });
    }
    return c.json(presence.signIn(token ?? '') ?? refuseToken());
  });

  site.post('/securetoken.googleapis.com/v1/token', async (c) => {
    const form = new URLSearchParams(await c.req.text());
    const renewed = c.var.platform.presence.signIn(form.get('refresh_token') ?? '') ?? refuseToken();
    return c.json({
      access_token: renewed.idToken,
      refresh_token: renewed.refreshToken,
      expires_in: renewed.expiresIn,
    });
  });
}

import { readBody, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';

// Rejects a token with the error message that Firebase sends.
const rejectToken = (message: 'INVALID_CUSTOM_TOKEN' | 'INVALID_ID_TOKEN' | 'INVALID_REFRESH_TOKEN') =>
  throwHttpError(400, { error: { code: 400, message } });

/** Adds the sign-in endpoints of a Firebase emulator, which the app's Firebase client calls. */
export function registerPresenceEndpoints({ site }: Pick<Routers, 'site'>): void {
  site.post('/identitytoolkit.googleapis.com/v1/:call', async (c) => {
    const { presence } = c.var.platform;
    const { token, idToken } = await readBody(c, { token: 'string?', idToken: 'string?' });
    if (c.req.param('call') === 'accounts:lookup') {
      return c.json({ users: [{ localId: presence.accountOf(idToken ?? '') ?? rejectToken('INVALID_ID_TOKEN') }] });
    }
    return c.json(presence.signIn(token ?? '') ?? rejectToken('INVALID_CUSTOM_TOKEN'));
  });

  site.post('/securetoken.googleapis.com/v1/token', async (c) => {
    const form = new URLSearchParams(await c.req.text());
    const renewed =
      c.var.platform.presence.renew(form.get('refresh_token') ?? '') ?? rejectToken('INVALID_REFRESH_TOKEN');
    return c.json({
      access_token: renewed.idToken,
      refresh_token: renewed.refreshToken,
      expires_in: renewed.expiresIn,
    });
  });
}

import { randomInt, randomUUID } from 'node:crypto';
import type { MfaDevice } from '@core/authentication/mfa.model';
import type { Context } from 'hono';
import { toDataURL } from 'qrcode';
import { outsidePage } from '../../http/outside-page';
import { findByIdOr404, readBody, throwHttpError, requireLogin, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import type { Login } from '../../platform/logins';
import { settingsOf } from '../../platform/settings';
import { addMfaDevice, secondFactorsOf } from './records';
import { isValidTotp, createTotpKey, totp } from './totp';

const WRONG_CODE = { non_field_errors: ['That code is not correct. Please try again.'] };

const factorsOf = (c: Context<EventEnv>) => secondFactorsOf(c.var.event, requirePerson(c));
const withoutKey = ({ id, device_name, date_added }: MfaDevice): MfaDevice => ({ id, device_name, date_added });

/**
 * Returns the user's second factors, for requests that add a device or send a code by e-mail. Rejects the request if
 * the user already has a device, but must still confirm this login with a code.
 */
function factorsToExtend(c: Context<EventEnv>) {
  const factors = factorsOf(c);
  if (requireLogin(c).awaitsSecondFactor && factors.devices.length > 0)
    throwHttpError(403, 'A second factor is required.');
  return factors;
}

/**
 * Marks the login's second factor as verified, and returns the signature that proves it. If the login required a second
 * factor, later requests must send this signature.
 */
function markLoginVerified(login: Login): string {
  const otpSignature = randomUUID();
  if (login.awaitsSecondFactor || login.otpSignature) Object.assign(login, { awaitsSecondFactor: false, otpSignature });
  return otpSignature;
}

export function registerMfaEndpoints({ api, open, site }: Routers): void {
  open.get('/me/mfa-devices/qr-code/', async (c) => {
    const code = createTotpKey();
    factorsToExtend(c).offeredKey = code;
    const account = encodeURIComponent(`${settingsOf(c.var.event).name}:${requirePerson(c).email}`);
    return c.json({
      code,
      image_url: await toDataURL(`otpauth://totp/${account}?secret=${code}`, { margin: 1, width: 360 }),
    });
  });

  open.post('/me/mfa-devices/calibrate/', async (c) => {
    const { otp_token } = await readBody(c, { otp_token: 'string' });
    const factors = factorsToExtend(c);
    const key = factors.offeredKey;
    if (!key || !isValidTotp(key, otp_token, c.var.platform.now().toMillis())) throwHttpError(400, WRONG_CODE);
    factors.offeredKey = undefined;
    const otp_signature = markLoginVerified(requireLogin(c));
    return c.json({ ...withoutKey(addMfaDevice(c.var.event, requirePerson(c), key)), otp_signature }, 201);
  });

  open.post('/send-mfa-email/', (c) => {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    factorsToExtend(c).mailedCode = code;
    c.var.platform.sendMail({ to: requirePerson(c).email, subject: 'Your login code', body: `Your code is ${code}` });
    return c.json({});
  });

  open.post('/me/mfa-devices/validate-token/', async (c) => {
    const { otp_token, remember_device } = await readBody(c, { otp_token: 'string', remember_device: 'boolean' });
    const factors = factorsOf(c);
    const now = c.var.platform.now().toMillis();
    if (otp_token !== factors.mailedCode && !factors.devices.some(({ key }) => isValidTotp(key, otp_token, now))) {
      throwHttpError(400, WRONG_CODE);
    }
    const otp_signature = markLoginVerified(requireLogin(c));
    if (remember_device) factors.trustedSignatures.push(otp_signature);
    factors.mailedCode = undefined;
    return c.json({ otp_signature });
  });

  api.get('/me/mfa-devices/', (c) => c.json(factorsOf(c).devices.map(withoutKey)));

  api.patch('/me/mfa-devices/:id/', async (c) => {
    const device = findByIdOr404(factorsOf(c).devices, c.req.param('id'));
    return c.json(withoutKey(Object.assign(device, await readBody(c, { device_name: 'string' }))));
  });

  api.delete('/me/mfa-devices/:id/', (c) => {
    const { devices } = factorsOf(c);
    devices.splice(devices.indexOf(findByIdOr404(devices, c.req.param('id'))), 1);
    return c.body(null, 204);
  });

  // Shows developers the current code, so that they need no authenticator app.
  site.get('/outside/authenticator/:key{[A-Z2-7]+}', (c) =>
    c.html(outsidePage(totp(c.req.param('key'), c.var.platform.now().toMillis()), '<p>Reload for the next code.</p>')),
  );
}

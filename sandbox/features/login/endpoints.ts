import { readBody, requireLogin, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { PASSCODE } from '../../platform/cast';
import { personByEmail } from '../../platform/people';
import { secondFactorRequirement } from '../mfa/records';

export function registerLoginEndpoints({ open, openV2, root }: Routers): void {
  openV2.post('/auth/login/', async (c) => {
    const { email, password } = await readBody(c, { email: 'string', password: 'string' });
    const person = personByEmail(c.var.event, email);
    if (person?.password !== password) {
      throwHttpError(400, { non_field_errors: ['Unable to log in with the provided credentials.'] });
    }
    const requirement = secondFactorRequirement(c.var.event, person, c.req.header('OTPSignature'));
    return c.json(c.var.platform.logins.start(c.var.event, person, requirement));
  });

  open.post('/verify-passcode/', async (c) => {
    const { passcode } = await readBody(c, { passcode: 'string' });
    return passcode === PASSCODE ? c.json({}) : throwHttpError(400, 'The passcode is not correct.');
  });

  open.post('/refresh-token/', async (c) => {
    const { refresh_token } = await readBody(c, { refresh_token: 'string' });
    return c.json(
      c.var.platform.logins.refresh(c.var.event, refresh_token) ?? throwHttpError(401, 'The login has ended.'),
    );
  });

  root.get('/users/get-download-token/', (c) => c.json(c.var.platform.logins.issueDownloadToken(requireLogin(c))));
}

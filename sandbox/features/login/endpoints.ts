import type { Routers } from '../../http/routers';
import { readBody, refuse, requireLogin, requirePerson } from '../../http/requests';
import { ownProfile, personByEmail } from '../../platform/people';

export function loginEndpoints({ open, openV2, root }: Routers): void {
  openV2.post('/auth/login/', async (c) => {
    const { email, password } = await readBody(c, { email: 'string', password: 'string' });
    const person = personByEmail(c.var.event, email);
    if (person?.password !== password) {
      refuse(400, { non_field_errors: ['Unable to log in with the provided credentials.'] });
    }
    return c.json(c.var.platform.logins.start(c.var.event, person));
  });

  open.post('/refresh-token/', async (c) => {
    const { refresh_token } = await readBody(c, { refresh_token: 'string' });
    return c.json(c.var.platform.logins.refresh(c.var.event, refresh_token) ?? refuse(401, 'The login has ended.'));
  });

  open.get('/edit-profile/', (c) => c.json(ownProfile(requirePerson(c))));

  root.get('/users/get-download-token/', (c) => c.json(c.var.platform.logins.issueDownloadToken(requireLogin(c))));
}

import { readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { ownProfile } from '../../platform/people';

export function registerAccountEndpoints({ api }: Routers): void {
  api.post('/download-personal-data/', async (c) => {
    const person = requirePerson(c);
    const { password } = await readBody(c, { password: 'string' });
    if (password !== person.password) throwHttpError(422, 'The password is not correct.');
    c.var.platform.sendMail({
      to: person.email,
      subject: 'Your personal data',
      body: JSON.stringify(ownProfile(person)),
    });
    return c.json({});
  });

  // The real platform deletes the data a day later. The sandbox doesn't, because it rarely runs for a day.
  api.post('/forget-me/', (c) => {
    const to = requirePerson(c).email;
    c.var.platform.sendMail({ to, subject: 'Your data will be deleted', body: 'It will be gone in 24 hours.' });
    return c.json({});
  });
}

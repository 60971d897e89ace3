import { outsidePage } from '../../http/outside-page';
import { findByIdOr404, valueOr404, throwHttpError, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { modulesOf } from '../../platform/modules';
import { personByEmail } from '../../platform/people';
import { settingsOf } from '../../platform/settings';
import { portalAppsOf } from './records';

function portalModule(event: SandboxEvent, id: string) {
  const module = findByIdOr404(modulesOf(event), id);
  return valueOr404(module.type === 'portal' ? module : undefined);
}

function appsInPortal(event: SandboxEvent, moduleId: string) {
  const { id } = portalModule(event, moduleId);
  return portalAppsOf(event).filter((app) => app.module === id);
}

export function registerPortalEndpoints({ api, site }: Routers): void {
  api.get('/modules/:module/portal/', (c) => c.json(portalModule(c.var.event, c.req.param('module'))));

  api.get('/modules/:module/portal/apps/', (c) => c.json(appsInPortal(c.var.event, c.req.param('module'))));

  api.get('/modules/:module/portal/apps/:id/', (c) =>
    c.json(findByIdOr404(appsInPortal(c.var.event, c.req.param('module')), c.req.param('id'))),
  );

  api.post('/modules/:module/portal/apps/:id/authorize/', (c) => {
    const { event, login, platform } = c.var;
    const child = platform.event(
      findByIdOr404(appsInPortal(event, c.req.param('module')), c.req.param('id')).related_app,
    );
    const { privacy } = settingsOf(child);
    if (!login && privacy === 'public') return c.json({});

    const visitor = requireLogin(c);
    // Reject the visitor, because a login at the portal doesn't replace the second factor that a secure event requires.
    if (privacy === 'secure') throwHttpError(403, 'This event is not open to visitors of the portal.');
    const person = personByEmail(child, visitor.person.email);
    if (person) c.header('Authorization', `Token ${platform.logins.startFromPortal(visitor, child, person)}`);
    else if (privacy !== 'public') throwHttpError(403, 'You are not on this event’s list.');
    return c.json({});
  });

  site.get('/outside/registration', (c) => c.html(outsidePage('Registration', '<p>Tickets are free.</p>')));
}

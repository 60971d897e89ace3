import type { Context } from 'hono';
import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { inboxOf, toNotificationRecord, type InboxEntry } from './records';

const ownInbox = (c: Context<EventEnv>) => inboxOf(c.var.event, requirePerson(c));

function markRead(entry: InboxEntry): void {
  entry.read = true;
  if (entry.alert) entry.alert.read = true;
}

function archive(entry: InboxEntry): void {
  entry.archived = true;
  markRead(entry);
}

export function registerAlertEndpoints({ api }: Routers): void {
  api.get('/alerts/', (c) =>
    c.json(ownInbox(c).flatMap(({ alert, archived }) => (alert ? [{ ...alert, archived }] : []))),
  );

  api.post('/alerts/:id/read/', (c) => {
    markRead(valueOr404(ownInbox(c).find(({ alert }) => String(alert?.id) === c.req.param('id'))));
    return c.json({});
  });

  api.get('/me/notifications/table/', (c) => {
    const matches = (entry: InboxEntry) =>
      (['read', 'archived'] as const).every((flag) => [undefined, String(entry[flag])].includes(c.req.query(flag)));
    const rows = filterBySearchTerm(ownInbox(c).filter(matches), c.req.query('search'), ({ message }) => [message]);
    return c.json(tablePage(c, rows.map(toNotificationRecord)));
  });

  api.get('/me/notifications/:id/deeplink/', (c) =>
    c.json({ deeplink: findByIdOr404(ownInbox(c), c.req.param('id')).deeplink }),
  );

  const changes = { read: markRead, archive, unarchive: (entry: InboxEntry) => void (entry.archived = false) };
  for (const [name, change] of Object.entries(changes)) {
    api.post(`/me/notifications/:id/${name}/`, (c) => {
      change(findByIdOr404(ownInbox(c), c.req.param('id')));
      return c.json({});
    });
  }
  for (const name of ['read', 'archive'] as const) {
    api.post(`/me/notifications/${name}-all/`, (c) => {
      ownInbox(c).forEach(changes[name]);
      return c.json({});
    });
  }
}

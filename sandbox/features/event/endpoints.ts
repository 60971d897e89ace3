import type { Routers } from '../../http/routers';
import { findByIdOr404 } from '../../http/requests';
import { modulesOf } from '../../platform/modules';
import { settingsOf } from '../../platform/settings';

export function eventEndpoints({ open, api }: Routers): void {
  open.get('/', (c) => c.json(settingsOf(c.var.event)));
  open.get('/get-ably-token/', (c) => c.json({ token: c.var.platform.realtime.issueToken() }));

  api.get('/modules/', (c) => c.json(modulesOf(c.var.event)));
  api.get('/modules/:id/', (c) => c.json(findByIdOr404(modulesOf(c.var.event), c.req.param('id'))));
}

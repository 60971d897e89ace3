import { valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { htmlPagesOf } from './records';

export function registerHtmlEndpoints({ api }: Routers): void {
  api.get('/modules/:id/html/', (c) => {
    const module = Number(c.req.param('id'));
    return c.json({ module, html: valueOr404(htmlPagesOf(c.var.event).get(module)) });
  });
}

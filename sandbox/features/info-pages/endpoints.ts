import type { InfoPage, InfoPageEntry } from '@features/content/info-pages/data/info-page.model';
import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { modulesOf } from '../../platform/modules';
import { infoPagesOf, type SandboxInfoPage } from './records';

const entryOf = ({ banner_img, content_panels, more, ...entry }: SandboxInfoPage): InfoPageEntry => entry;

export function registerInfoPageEndpoints({ api }: Routers): void {
  api.get('/modules/:id/infobooth/infobooths/', (c) => {
    findByIdOr404(modulesOf(c.var.event), c.req.param('id'));
    return c.json(infoPagesOf(c.var.event).map(entryOf));
  });

  api.get('/booths/:id/', (c) => {
    const pages = infoPagesOf(c.var.event);
    const page = findByIdOr404(pages, c.req.param('id'));
    return c.json({ ...page, more: page.more.map((id) => entryOf(findByIdOr404(pages, id))) } satisfies InfoPage);
  });
}

import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { modulesOf } from '../../platform/modules';
import { drawPdf } from './pdf';
import { documentsOf } from './records';

export function registerDocumentEndpoints({ api }: Routers): void {
  api.get('/documents/', (c) => c.json(documentsOf(c.var.event)));

  api.get('/modules/:id/document/', (c) =>
    c.json({ module: findByIdOr404(modulesOf(c.var.event), c.req.param('id')).id }),
  );

  api.get('/modules/:id/document/documents/', (c) => {
    findByIdOr404(modulesOf(c.var.event), c.req.param('id'));
    return c.json(documentsOf(c.var.event));
  });

  // Returns a PDF with only a title page, whatever the document's type, because all browsers can show PDFs.
  api.get('/documents/:id/download/', (c) => {
    const { name } = findByIdOr404(documentsOf(c.var.event), c.req.param('id'));
    return c.body(drawPdf([name], c.var.event.blueprint.title), 200, { 'Content-Type': 'application/pdf' });
  });
}

import { valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { DRAWINGS } from './drawings';

export function registerPictureEndpoints({ site }: Routers): void {
  site.get('/pictures/:kind/:subject/:colour{[0-9a-fA-F]+}/picture.svg', (c) => {
    const { kind, subject, colour } = c.req.param();
    return c.body(valueOr404(DRAWINGS.get(kind))(subject, `#${colour}`), 200, {
      'Content-Type': 'image/svg+xml',
    });
  });
}

import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { modulesOf } from '../../platform/modules';
import { settingsOf } from '../../platform/settings';
import { directLinksOf } from './direct-links';

export function registerEventEndpoints({ open, api }: Routers): void {
  open.get('/', (c) => c.json(settingsOf(c.var.event)));

  open.get('/manifest.json', (c) => {
    const { name, url_name, theme } = settingsOf(c.var.event);
    const { origin } = c.var.platform;
    return c.json({
      name,
      id: `/${url_name}`,
      // Use absolute URLs. Relative URLs would point to the API's server, which serves this manifest.
      start_url: `${origin}/${url_name}`,
      scope: `${origin}/`,
      display: 'standalone',
      theme_color: theme.primary_color,
      background_color: theme.background_color,
      icons: theme.icon_image ? [{ src: theme.icon_image, sizes: 'any', type: 'image/svg+xml' }] : [],
    });
  });

  api.get('/modules/', (c) => c.json(modulesOf(c.var.event)));
  api.get('/modules/:id/', (c) => c.json(findByIdOr404(modulesOf(c.var.event), c.req.param('id'))));
  api.get('/module-types/directlink/', (c) => c.json(directLinksOf(c.var.event)));
}

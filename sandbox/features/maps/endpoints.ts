import type { MapModuleSettings } from '@features/maps/data/map.model';
import { outsidePage } from '../../http/outside-page';
import { valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { MODULE_IDS } from '../../platform/module-ids';
import { FLOOR_PLANS } from './floor-plans';
import { mapsOf } from './records';

export function registerMapEndpoints({ api, site }: Routers): void {
  api.get('/maps/', (c) => c.json(mapsOf(c.var.event)));

  api.get('/module-types/map/', (c) => {
    const maps = mapsOf(c.var.event).map(({ id }) => id);
    return c.json<MapModuleSettings[]>([
      { module: MODULE_IDS.maps, map_ordering: { order_by: 'custom', fields: [] }, maps },
    ]);
  });

  site.get('/pictures/maps/:name/plan.svg', (c) =>
    c.body(valueOr404(FLOOR_PLANS.get(c.req.param('name')))(), 200, {
      'Content-Type': 'image/svg+xml',
    }),
  );

  site.get('/outside/street-map/', (c) =>
    c.html(
      outsidePage('Street map', '<p>Harbour Exchange, 1 North Quay. Six minutes on foot from Central Station.</p>'),
    ),
  );
}

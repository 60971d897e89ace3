import { outsidePage } from '../../http/outside-page';
import type { Routers } from '../../http/routers';
import { iframeModulesOf } from './records';

const DEPARTURES = [
  'Tram 4 to Central Station: 3 min',
  'Ferry to the Old Town: 8 min',
  'Bus 22 to the airport: 14 min',
];

export function registerIframeEndpoints({ api, site }: Routers): void {
  api.get('/module-types/iframe/', (c) => c.json(iframeModulesOf(c.var.event)));

  site.get('/outside/travel-planner/', (c) =>
    c.html(outsidePage('Departures from North Quay', DEPARTURES.map((line) => `<p>${line}</p>`).join(''))),
  );
}

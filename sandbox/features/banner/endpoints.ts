import { valueOr404, readBody, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { analyticsOptInsOf, globalBannerOf } from './records';

export function registerBannerEndpoints({ api }: Routers): void {
  api.get('/global-banner/', (c) => c.json(valueOr404(globalBannerOf(c.var.event).current)));

  api.post('/me/set-analytics-prefs/', async (c) => {
    const { id } = requirePerson(c);
    const body = await readBody(c, { analytics_opt_in: 'boolean' });
    analyticsOptInsOf(c.var.event).set(id, body.analytics_opt_in);
    return c.json(body);
  });
}

import { valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { widgetColumnsOf, widgetRowsOf } from './records';

const TILES = new Map<string, [hue: number, outline: string]>([
  [
    'calendar',
    [
      325,
      'M74 62h52a8 8 0 0 1 8 8v44a8 8 0 0 1-8 8H74a8 8 0 0 1-8-8V70a8 8 0 0 1 8-8zM66 82h68M84 53v16M116 53v16M88 101l9 8 16-15',
    ],
  ],
  [
    'pin',
    [175, 'M100 130C78 106 68 92 68 78a32 32 0 0 1 64 0c0 14-10 28-32 52zM90 78a10 10 0 1 0 20 0a10 10 0 1 0-20 0'],
  ],
  ['microphone', [255, 'M86 62a14 14 0 0 1 28 0v24a14 14 0 0 1-28 0zM72 86a28 28 0 0 0 56 0M100 114v16M86 130h28']],
  ['wifi', [212, 'M56 76a62 62 0 0 1 88 0M70 92a42 42 0 0 1 60 0M85 107a22 22 0 0 1 30 0M100 123v1']],
  ['cup', [18, 'M66 78h56v26a24 24 0 0 1-24 24h-8a24 24 0 0 1-24-24zM122 84h6a12 12 0 0 1 0 24h-7M84 50v14M104 50v14']],
]);

export function registerWidgetEndpoints({ api, site }: Routers): void {
  api.get('/widget-rows/', (c) => c.json(widgetRowsOf(c.var.event)));

  api.get('/widget-cols/', (c) => c.json(widgetColumnsOf(c.var.event)));

  site.get('/pictures/tiles/:name/:width{\\d+}/tile.svg', (c) => {
    const [hue, outline] = valueOr404(TILES.get(c.req.param('name')));
    const width = Number(c.req.param('width'));
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${100 - width / 2} 0 ${width} 200" preserveAspectRatio="none">
      <linearGradient id="ground" x2="1" y2="1"><stop stop-color="hsl(${hue} 68% 52%)"/><stop offset="1" stop-color="hsl(${hue + 18} 70% 34%)"/></linearGradient>
      <rect x="${100 - width / 2}" width="${width}" height="200" fill="url(#ground)"/><circle cx="100" cy="89" r="62" fill="#fff" opacity=".12"/>
      <path d="${outline}" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/></svg>`;
    return c.body(picture, 200, { 'Content-Type': 'image/svg+xml' });
  });
}

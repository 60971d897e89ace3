import { outsidePage } from '../../http/outside-page';
import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { bannerAdsOf, SPONSORS } from './records';

export function registerBannerAdEndpoints({ api, site }: Routers): void {
  api.get('/banner-ads/', (c) => c.json(bannerAdsOf(c.var.event)));

  site.get('/pictures/sponsors/:id/banner.svg', (c) =>
    c.body(drawBanner(findByIdOr404(SPONSORS, c.req.param('id'))), 200, { 'Content-Type': 'image/svg+xml' }),
  );

  site.get('/outside/sponsors/:id/', (c) => {
    const { name, slogan } = findByIdOr404(SPONSORS, c.req.param('id'));
    return c.html(outsidePage(name, `<p>${slogan}</p>`));
  });
}

function drawBanner({ name, slogan, colour }: (typeof SPONSORS)[number]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 100" width="800" height="200" font-family="Inter, system-ui, sans-serif" fill="#fff">
  <rect width="400" height="100" fill="${colour}"/>
  <circle cx="380" cy="100" r="88" opacity=".1"/><circle cx="380" cy="100" r="54" opacity=".12"/>
  <rect x="22" y="24" width="52" height="52" rx="16"/>
  <text x="48" y="61" font-size="30" font-weight="800" text-anchor="middle" fill="${colour}">${name.charAt(0)}</text>
  <text x="90" y="47" font-size="23" font-weight="700">${name}</text>
  <text x="90" y="70" font-size="15" opacity=".9">${slogan}</text>
</svg>`;
}

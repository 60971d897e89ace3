import type { BannerAd } from '@features/content/banner-ad/data/banner-ad.model';
import { eventState } from '../../platform/event';

export const SPONSORS = [
  { id: 9, name: 'Canopy Works', slogan: 'Shade for every street', colour: '#14663b' },
  { id: 3, name: 'Brightgrid Energy', slogan: 'Power that stays local', colour: '#b4430e' },
  { id: 5, name: 'Veloway', slogan: 'The whole city in fifteen minutes', colour: '#0b6a86' },
];

export const bannerAdsOf = eventState(({ platform }) =>
  SPONSORS.map(({ id }): BannerAd => ({
    id,
    image: `${platform.apiOrigin}/pictures/sponsors/${id}/banner.svg`,
    url: `${platform.thirdPartyOrigin}/outside/sponsors/${id}/`,
  })),
);

import type { GlobalBanner } from '@core/app/consent/banner.model';
import { eventState } from '../../platform/event';

export const globalBannerOf = eventState((event): { current: GlobalBanner | undefined } => ({
  current:
    event.name === 'demo'
      ? { content: '<p>Free wifi in every hall: join <strong>Horizon-Guest</strong>.</p>', dismissable: true }
      : undefined,
}));

/** Whether each person has opted in to analytics, by person id. */
export const analyticsOptInsOf = eventState(() => new Map<number, boolean>());

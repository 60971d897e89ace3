import type { PortalApp } from '@core/app/portal/portal.model';
import { toDate } from '@core/util/time/local-day';

/** Each filter's name is its translation key. */
export const PORTAL_FILTERS = {
  all: 'PORTAL_FILTER_ALL',
  feature: 'PORTAL_FILTER_FEATURE',
  live: 'PORTAL_FILTER_LIVE',
  past: 'PORTAL_FILTER_PAST',
  upcoming: 'PORTAL_FILTER_UPCOMING',
} as const;

export function passesFilter(
  app: Pick<PortalApp, 'featured' | 'start' | 'end'>,
  filterName: string,
  now: number,
): boolean {
  const start = toDate(app.start).getTime();
  const end = toDate(app.end).getTime();
  switch (filterName) {
    case PORTAL_FILTERS.all:
      return true;
    case PORTAL_FILTERS.feature:
      return app.featured;
    case PORTAL_FILTERS.live:
      return start <= now && end >= now;
    case PORTAL_FILTERS.past:
      return end <= now;
    case PORTAL_FILTERS.upcoming:
      return start >= now;
    default:
      return false;
  }
}

import type { Router } from '@angular/router';
import { tabStorage } from '@core/device/storage/tab-storage';

/** The username of whoever was last logged in to an event in this tab. */
export function lastUser(appName: string) {
  const record = tabStorage(`${appName}-last-user`);
  return {
    read: () => record.read() as string | undefined,
    write: (username: string) => record.write(username),
  };
}

/**
 * Whether the page that is being opened was open in this tab before, as after a Back, a reload, or when the device had
 * closed the tab. Then it is the last user's, and not asked for by whoever is at the device now.
 */
export function isReopenedPage(router: Router): boolean {
  if (router.currentNavigation()?.trigger === 'popstate') return true;
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !router.lastSuccessfulNavigation() && visit?.type !== 'navigate';
}

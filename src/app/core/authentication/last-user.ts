import type { Router } from '@angular/router';
import { tabStorage } from '@core/device/storage/tab-storage';

/** The stored username of the last user who was logged in to an event in this tab. */
export function lastUser(appName: string) {
  const record = tabStorage(`${appName}-last-user`);
  return {
    read: () => record.read() as string | undefined,
    write: (username: string) => record.write(username),
  };
}

/**
 * Whether the page that is opening was already open in this tab: before a reload, before the device closed the tab, or
 * before the user pressed the browser's Back button. If so, the page was requested by the tab's last user, who may not
 * be the current user.
 */
export function isReopenedPage(router: Router): boolean {
  if (router.currentNavigation()?.trigger === 'popstate') return true;
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !router.lastSuccessfulNavigation() && visit?.type !== 'navigate';
}

import type { Router } from '@angular/router';
import { tabStorage } from '@core/device/storage/tab-storage';

/** The stored username of the last user who was logged in to an event in this browser tab. */
export function lastUsernameStorage(appName: string) {
  const record = tabStorage(`${appName}-last-user`);
  return {
    read: () => record.read() as string | undefined,
    write: (username: string) => record.write(username),
  };
}

/**
 * Whether the navigation reopens an earlier page of this tab: after a reload, with the browser's Back button, or
 * because the device had closed the tab. If so, the page was requested by the tab's last user, who might not be the
 * current user.
 */
export function isReopenedPage(router: Router): boolean {
  if (router.currentNavigation()?.trigger === 'popstate') return true;
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return !router.lastSuccessfulNavigation() && visit?.type !== 'navigate';
}

import type { Router } from '@angular/router';
import { navigationInfoOf } from '@core/routing/navigation-info';

/**
 * Returns whether the page is closed only to reload it, such as for a new release. Its drafts are restored afterwards.
 */
export function isReloading(router: Router): boolean {
  const next = navigationInfoOf(router.currentNavigation());
  return typeof next === 'object' && next.url === router.url;
}

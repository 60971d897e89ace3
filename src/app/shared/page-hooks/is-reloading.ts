import type { Router } from '@angular/router';
import { navigationInfoOf } from '@core/routing/navigation-info';

/** Whether a page is only left to be loaded anew, as for a release. It then finds its drafts again. */
export function isReloading(router: Router): boolean {
  const next = navigationInfoOf(router.currentNavigation());
  return typeof next === 'object' && next.url === router.url;
}

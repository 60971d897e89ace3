import type { Router } from '@angular/router';
import { navigationInfoOf } from '@core/routing/navigation-info';

/**
 * Returns whether the page is being closed only because the app reloads, such as for a new release. The page then
 * needn't ask about unsaved input, because drafts are restored after the reload.
 */
export function isReloading(router: Router): boolean {
  const next = navigationInfoOf(router.currentNavigation());
  return typeof next === 'object' && next.url === router.url;
}

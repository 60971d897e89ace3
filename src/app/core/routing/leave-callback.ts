import type { Navigation } from '@angular/router';
import { navigationInfoOf, type NavigationExtrasWithInfo } from './navigation-info';

/**
 * Returns navigation extras that run `change` when the current page's `canDeactivate` has allowed the navigation. Use
 * them if opening another event also changes stored data, such as the portal to return to.
 */
export function withLeaveCallback(change: () => void): NavigationExtrasWithInfo {
  return { info: change };
}

export function runLeaveCallback(navigation: Navigation | null): void {
  const change = navigationInfoOf(navigation);
  if (typeof change === 'function') change();
}

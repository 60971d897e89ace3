import type { Navigation } from '@angular/router';
import { navigationInfoOf, type NavigationExtrasWithInfo } from './navigation-info';

/**
 * For a navigation to another event that also changes something on the device, such as the portal to return to. Runs
 * `change` only once the open page has agreed to be closed.
 */
export function withLeaveCallback(change: () => void): NavigationExtrasWithInfo {
  return { info: change };
}

export function runLeaveCallback(navigation: Navigation | null): void {
  const change = navigationInfoOf(navigation);
  if (typeof change === 'function') change();
}

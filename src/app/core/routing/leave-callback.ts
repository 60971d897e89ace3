import type { Navigation } from '@angular/router';
import { navigationInfoOf, type NavigationExtrasWithInfo } from './navigation-info';

/**
 * For a move to another event that also changes something on the device, such as the way back to a portal. The change
 * is made only once the page on show has agreed to be left. If its user stays, nothing has changed.
 */
export function withLeaveCallback(change: () => void): NavigationExtrasWithInfo {
  return { info: change };
}

export function runLeaveCallback(navigation: Navigation | null): void {
  const change = navigationInfoOf(navigation);
  if (typeof change === 'function') change();
}

import type { Navigation, NavigationExtras } from '@angular/router';

/**
 * For a move to another event: what changes on the device with it, as soon as the page on show has let its user go.
 * A page that keeps its user keeps all of it as it was.
 */
export function onceLeft(change: () => void): NavigationExtras {
  return { info: change };
}

export function changeOnceLeft(navigation: Navigation | null): void {
  const change = navigation?.extras.info;
  if (typeof change === 'function') (change as () => void)();
}

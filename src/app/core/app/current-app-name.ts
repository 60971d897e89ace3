import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppCoreSelectors } from './app-core.selectors';

/**
 * The open event's url name, for code that runs only inside an event. It is empty before one is chosen, and the API
 * client refuses to send a call with that.
 */
export function injectAppName(): Signal<string> {
  const appName = inject(Store).selectSignal(AppCoreSelectors.selectAppName);
  return computed(() => appName() ?? '');
}

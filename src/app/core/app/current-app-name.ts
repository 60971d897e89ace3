import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppCoreSelectors } from './app-core.selectors';

/**
 * The open event's url name, for code that runs only inside an event. It is empty before an event opens, and the API
 * client then sends no requests.
 */
export function injectAppName(): Signal<string> {
  const appName = inject(Store).selectSignal(AppCoreSelectors.selectAppName);
  return computed(() => appName() ?? '');
}

import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppCoreSelectors } from './app-core.selectors';

/**
 * Returns the open event's name, as in its URL: "demo" for `/demo/user`. The name is empty until an event opens, and
 * the API client then sends no requests.
 */
export function injectAppName(): Signal<string> {
  const appName = inject(Store).selectSignal(AppCoreSelectors.selectAppName);
  return computed(() => appName() ?? '');
}

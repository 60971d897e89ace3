import { computed, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppCoreSelectors } from './app-core.selectors';

/**
 * Returns the open event's name, as in its URL: "demo" for `/demo/user`. Until an event opens, the name is empty, and
 * the API client sends no requests.
 */
export function injectAppName(): Signal<string> {
  const appName = inject(Store).selectSignal(AppCoreSelectors.selectAppName);
  return computed(() => appName() ?? '');
}

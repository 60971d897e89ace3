import { inject, InjectionToken, provideEnvironmentInitializer, type EnvironmentProviders } from '@angular/core';
import type { ActionCreator } from '@ngrx/store';

export const NOT_FOUND_FAILURES = new InjectionToken('NOT_FOUND_FAILURES', { factory: () => new Set<string>() });

/**
 * Names the failures of a detail page that open the not-found page, or keep the page waiting if only the answer was lost
 * (`FailedPageService`). The feature cancels its request on "Leave Page", or a late failure would pull the user away from
 * wherever they went.
 */
export function provideNotFoundOn(...failures: ActionCreator[]): EnvironmentProviders {
  return provideEnvironmentInitializer(() => {
    const types = inject(NOT_FOUND_FAILURES);
    for (const { type } of failures) types.add(type);
  });
}

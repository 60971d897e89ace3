import { inject, InjectionToken, provideEnvironmentInitializer, type EnvironmentProviders } from '@angular/core';
import type { ActionCreator } from '@ngrx/store';

export const NOT_FOUND_FAILURES = new InjectionToken('NOT_FOUND_FAILURES', { factory: () => new Set<string>() });

/**
 * Makes the given failure actions of a detail page open the not-found page. After a network or server error, the page
 * waits for a retry instead (`FailedPageService`). The feature must cancel its request on "Leave Page", or a late
 * failure would take the user away from the next page.
 */
export function provideNotFoundOn(...failures: ActionCreator[]): EnvironmentProviders {
  return provideEnvironmentInitializer(() => {
    const types = inject(NOT_FOUND_FAILURES);
    for (const { type } of failures) types.add(type);
  });
}

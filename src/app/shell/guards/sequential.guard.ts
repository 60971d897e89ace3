import { inject, Injector, runInInjectionContext } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { concatMap, first, from, isObservable, take } from 'rxjs';

/**
 * Runs guards one after the other, unlike the router, which runs them in parallel. Stops at the first result other than
 * `true`, and returns it.
 */
export function sequentialGuard(...guards: CanActivateFn[]): CanActivateFn {
  return (route, state) => {
    const injector = inject(Injector);
    return from(guards).pipe(
      concatMap((guard) => {
        const result = runInInjectionContext(injector, () => guard(route, state));
        return isObservable(result) ? result.pipe(take(1)) : Promise.resolve(result);
      }),
      first((result) => result !== true, true),
    );
  };
}

import { inject, Injector, runInInjectionContext } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { concatMap, first, from, isObservable, take } from 'rxjs';

/**
 * The router starts all guards of a route together. These run in turn: the first that does not answer true decides, and
 * those after it are never called.
 */
export function sequentialGuard(...guards: CanActivateFn[]): CanActivateFn {
  return (route, state) => {
    const injector = inject(Injector);
    return from(guards).pipe(
      concatMap((guard) => {
        const answer = runInInjectionContext(injector, () => guard(route, state));
        return isObservable(answer) ? answer.pipe(take(1)) : Promise.resolve(answer);
      }),
      first((answer) => answer !== true, true),
    );
  };
}

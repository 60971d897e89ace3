import { inject } from '@angular/core';
import { ChildrenOutletContexts } from '@angular/router';
import type { CanComponentDeactivate } from '@shared/page-hooks/can-deactivate.guard';
import { forkJoin, from, isObservable, map, of, take, type Observable } from 'rxjs';

/**
 * Returns a function to call before a logout, because a logout deletes unsaved text. The function emits `false` if the
 * visible page's `canDeactivate` prevents the logout.
 */
export function injectConfirmLogout(): () => Observable<boolean> {
  const outlets = inject(ChildrenOutletContexts);
  return () => {
    const results$: Observable<boolean>[] = [of(true)];
    for (let context = outlets.getContext('primary'); context; context = context.children.getContext('primary')) {
      const page = context.outlet?.isActivated ? (context.outlet.component as Partial<CanComponentDeactivate>) : {};
      const result = page.confirmsLogout ? (page.canDeactivate?.() ?? true) : true;
      results$.push(isObservable(result) ? result.pipe(take(1)) : from(Promise.resolve(result)));
    }
    return forkJoin(results$).pipe(map((mayLeave) => mayLeave.every(Boolean)));
  };
}

import type { CanDeactivateFn, MaybeAsync } from '@angular/router';

export interface CanComponentDeactivate {
  canDeactivate(): MaybeAsync<boolean>;
}

/** Lets a page veto being left. A page without `canDeactivate` may always be. */
export const canDeactivateGuard: CanDeactivateFn<Partial<CanComponentDeactivate> | null> = (page) =>
  page?.canDeactivate?.() ?? true;

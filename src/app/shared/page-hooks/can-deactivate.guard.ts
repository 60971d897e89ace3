import type { CanDeactivateFn, MaybeAsync } from '@angular/router';

export interface CanComponentDeactivate {
  /** Set by a page that asks because of unsaved words. A logout ends these too, and so has to ask as well. */
  readonly confirmsLogout?: boolean;
  canDeactivate(): MaybeAsync<boolean>;
}

/** Lets a page veto being left. A page without `canDeactivate` may always be. */
export const canDeactivateGuard: CanDeactivateFn<Partial<CanComponentDeactivate> | null> = (page) =>
  page?.canDeactivate?.() ?? true;

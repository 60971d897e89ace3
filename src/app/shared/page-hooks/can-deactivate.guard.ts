import type { CanDeactivateFn, MaybeAsync } from '@angular/router';

export interface CanComponentDeactivate {
  /**
   * Set if `canDeactivate` asks the user whether to discard unsaved input. `canDeactivate` then also runs before a
   * logout.
   */
  readonly confirmsLogout?: boolean;
  canDeactivate(): MaybeAsync<boolean>;
}

/** Lets a page cancel a navigation. A page without `canDeactivate` allows every navigation. */
export const canDeactivateGuard: CanDeactivateFn<Partial<CanComponentDeactivate> | null> = (page) =>
  page?.canDeactivate?.() ?? true;

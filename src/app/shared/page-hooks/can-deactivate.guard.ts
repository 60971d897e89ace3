import type { CanDeactivateFn, MaybeAsync } from '@angular/router';

export interface CanComponentDeactivate {
  /** Set if `canDeactivate` asks because of unsaved input. A logout would discard the input too, so it also asks. */
  readonly confirmsLogout?: boolean;
  canDeactivate(): MaybeAsync<boolean>;
}

/** Lets a page cancel a navigation. A page without `canDeactivate` allows all. */
export const canDeactivateGuard: CanDeactivateFn<Partial<CanComponentDeactivate> | null> = (page) =>
  page?.canDeactivate?.() ?? true;

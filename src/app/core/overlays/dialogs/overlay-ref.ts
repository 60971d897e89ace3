import { InjectionToken } from '@angular/core';

/**
 * Lets a component that `OverlayService` has opened close its own overlay. Inject it into a public field `overlay`,
 * which also defines the type of the result for the caller:
 *
 * readonly overlay = inject<OverlayRef<Track[]>>(OverlayRef);
 */
export interface OverlayRef<Result = never> {
  close(result?: Result): void;
}

export const OverlayRef = new InjectionToken<OverlayRef>('OverlayRef');

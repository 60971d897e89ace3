import { InjectionToken } from '@angular/core';

/**
 * How a component that `OverlayService` opened closes itself, and no other overlay. Held in a public field `overlay`,
 * it also gives the opener the type of the result:
 *
 * readonly overlay = inject<OverlayRef<Track[]>>(OverlayRef);
 */
export interface OverlayRef<Result = never> {
  close(result?: Result): void;
}

export const OverlayRef = new InjectionToken<OverlayRef>('OverlayRef');

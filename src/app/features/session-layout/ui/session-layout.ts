import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { DeviceService } from '@core/device/native/device.service';
import { combineLatest } from 'rxjs';

export type SessionLayout = 'large' | 'portrait' | 'landscape';

export const LARGE_SCREEN = `(min-width: ${BREAKPOINTS.Large}px)`;

/** An upright phone is wider than high too once its keyboard is up, but never this wide. */
const SIDEWAYS = '(orientation: landscape) and (min-width: 480px)';

/** Only a phone or a tablet counts as held sideways: a narrow window keeps its tabs. */
export function injectSessionLayout(): Signal<SessionLayout> {
  const breakpoints = inject(BreakpointService);
  const isMobile = inject(DeviceService).isMobile();
  const layout$ = combineLatest(
    [breakpoints.matches(LARGE_SCREEN), breakpoints.matches(SIDEWAYS)],
    (isLarge, isLandscape): SessionLayout => (isLarge ? 'large' : isLandscape && isMobile ? 'landscape' : 'portrait'),
  );
  return toSignal(layout$, { requireSync: true });
}

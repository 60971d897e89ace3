import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { DeviceService } from '@core/device/native/device.service';
import { combineLatest } from 'rxjs';

export type SessionLayout = 'large' | 'portrait' | 'landscape';

export const LARGE_SCREEN = `(min-width: ${BREAKPOINTS.Large}px)`;

/**
 * The minimum width excludes a phone in portrait. While its keyboard is open, such a phone matches `orientation:
 * landscape`.
 */
const MOBILE_LANDSCAPE = '(orientation: landscape) and (min-width: 480px)';

/**
 * Returns "landscape", which hides the tabs, only on phones and tablets. On a computer, a small window keeps the tabs.
 */
export function injectSessionLayout(): Signal<SessionLayout> {
  const breakpoints = inject(BreakpointService);
  const isMobile = inject(DeviceService).isMobile();
  const layout$ = combineLatest(
    [breakpoints.matches(LARGE_SCREEN), breakpoints.matches(MOBILE_LANDSCAPE)],
    (isLarge, isLandscape): SessionLayout => (isLarge ? 'large' : isLandscape && isMobile ? 'landscape' : 'portrait'),
  );
  return toSignal(layout$, { requireSync: true });
}

import { inject, Service, signal } from '@angular/core';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { defer, filter, shareReplay, switchMap, take, tap } from 'rxjs';

/** The code that the first page can do without: the side menus, and what goes on behind every page. */
@Service()
export class DeferredCodeService {
  private readonly arrived = signal(false);

  readonly isLoaded = this.arrived.asReadonly();

  /** Fetched when it is first asked for. */
  readonly code$ = defer(() => import('./deferred-effects')).pipe(
    tap(() => this.arrived.set(true)),
    shareReplay(1),
  );

  constructor() {
    // On a wide screen the left menu stands beside the page, so it is needed at once.
    const isWide$ = inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.ExtraLarge}px)`);
    isWide$
      .pipe(
        filter(Boolean),
        take(1),
        switchMap(() => this.code$),
      )
      .subscribe();
  }
}

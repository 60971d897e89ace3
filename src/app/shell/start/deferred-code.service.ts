import { inject, Service, signal } from '@angular/core';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { defer, filter, shareReplay, switchMap, take, tap } from 'rxjs';

/** Loads the code that isn't needed to render the first page: the side menus and the `DEFERRED_EFFECTS`. */
@Service()
export class DeferredCodeService {
  private readonly hasLoaded = signal(false);

  readonly isLoaded = this.hasLoaded.asReadonly();

  readonly code$ = defer(() => import('./deferred-effects')).pipe(
    tap(() => this.hasLoaded.set(true)),
    shareReplay(1),
  );

  constructor() {
    // On a wide screen, the left menu is next to the page, so its code is needed immediately.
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

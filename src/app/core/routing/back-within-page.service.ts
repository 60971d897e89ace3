import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationSkipped, Router } from '@angular/router';
import { filter, pairwise } from 'rxjs';

/**
 * For a page that shows one thing in place of another under the same address, such as a meeting in place of the list.
 * It says here what Back leads to within the page.
 */
@Service()
export class BackWithinPageService {
  private readonly router = inject(Router);
  private step?: () => boolean;

  constructor() {
    // Back is usually taken up by the guard `backClosesOverlay`. But the router asks no guard between two history
    // entries with the same address, as a notification that leads to the page on show leaves them.
    this.router.events
      .pipe(
        pairwise(),
        // Right after a refused Back, this event only means that the router has put the address back.
        filter(([before, event]) => event instanceof NavigationSkipped && !(before instanceof NavigationCancel)),
        filter(() => this.router.currentNavigation()?.trigger === 'popstate'),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.take());
  }

  /**
   * Holds for as long as the page is open. `step` goes back within the page, and returns whether there was anything to
   * go back to.
   */
  offer(step: () => boolean): void {
    this.step = step;
    inject(DestroyRef).onDestroy(() => {
      if (this.step === step) this.step = undefined;
    });
  }

  take(): boolean {
    return this.step?.() ?? false;
  }
}

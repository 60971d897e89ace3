import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationSkipped, Router } from '@angular/router';
import { filter, pairwise } from 'rxjs';

/** A page that shows one thing in another's place, under the same address, says here what Back leads to within it. */
@Service()
export class BackWithinPageService {
  private readonly router = inject(Router);
  private step?: () => boolean;

  constructor() {
    // A notification for the page on show leaves a second entry with its address, and between the two no guard is asked.
    this.router.events
      .pipe(
        pairwise(),
        // After a refused Back, it is the router that returns.
        filter(([before, event]) => event instanceof NavigationSkipped && !(before instanceof NavigationCancel)),
        filter(() => this.router.currentNavigation()?.trigger === 'popstate'),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.take());
  }

  /** For the life of the page. The step answers whether there was one to take. */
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

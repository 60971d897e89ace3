import { DestroyRef, inject, Service } from '@angular/core';

/**
 * For a page that shows one thing in place of another under the same address, such as a meeting in place of the list.
 * It says here what Back leads to within the page.
 */
@Service()
export class BackWithinPageService {
  private step?: () => boolean;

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

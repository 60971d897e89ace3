import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { CanMatchFn } from '@angular/router';
import { fromEvent } from 'rxjs';

@Service()
class CurrentTap {
  /** Set while a click is being handled. */
  ended?: Promise<true>;

  constructor() {
    fromEvent(document, 'click', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.ended ??= nextTask().finally(() => (this.ended = undefined));
      });
  }
}

/**
 * Lets the browser show the pressed button before the page changes. If the next page's code is already loaded, the
 * router would otherwise render the page within the `click` event. Meanwhile, the screen would freeze.
 */
export const paintBeforeNavigation: CanMatchFn = () => inject(CurrentTap).ended ?? true;

/** Uses a message, since browsers delay timers in background tabs, and the tap may have opened another tab. */
function nextTask(): Promise<true> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve(true);
    };
    port2.postMessage(null);
  });
}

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
 * router would otherwise change the page within the click event. The screen would freeze until then.
 */
export const paintBeforeNavigation: CanMatchFn = () => inject(CurrentTap).ended ?? true;

/** Uses a message, since browsers delay timers if the tap has moved the tab to the background. */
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

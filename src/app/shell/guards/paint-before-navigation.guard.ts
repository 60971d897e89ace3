import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { CanMatchFn } from '@angular/router';
import { fromEvent } from 'rxjs';

@Service()
class CurrentTap {
  /** Present while a tap is being handled. */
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
 * Lets the browser show the pressed button before the page changes. If the next page's code is there already, the
 * router would otherwise change the page within the tap itself, and the screen would stand still until then.
 */
export const paintBeforeNavigation: CanMatchFn = () => inject(CurrentTap).ended ?? true;

/** Unlike a timer, a message is not held back when a tap has sent the tab to the background. */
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

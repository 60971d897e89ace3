import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { CanMatchFn } from '@angular/router';
import { fromEvent } from 'rxjs';

@Service()
class CurrentTap {
  /** Resolves when the current `click` event has been handled. `undefined` at all other times. */
  clickHandled?: Promise<true>;

  constructor() {
    fromEvent(document, 'click', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.clickHandled ??= nextTask().finally(() => (this.clickHandled = undefined));
      });
  }
}

/**
 * Lets the browser paint the button's pressed state before the navigation. Otherwise, if the next page's code is
 * already loaded, the router would render the page while the `click` event is handled, and delay the paint.
 */
export const paintBeforeNavigation: CanMatchFn = () => inject(CurrentTap).clickHandled ?? true;

/**
 * Resolves in the browser's next task. Uses a message instead of a timer, because browsers delay timers in background
 * tabs, and the tap may have opened another tab.
 */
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

import type { CanMatchFn } from '@angular/router';

/**
 * With its code at hand, the router takes one page down and puts the next up inside the tap that asked for it, and the
 * screen stands still until then. Going on in a task of its own lets the browser show the pressed button first.
 */
export const answerTapFirst: CanMatchFn = () =>
  // Older browsers cannot tell whether the user has just done something.
  !('userActivation' in navigator && navigator.userActivation.isActive) ||
  new Promise<true>((resolve) => {
    // Unlike a timer, a message is not held back while the tab is hidden.
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve(true);
    };
    port2.postMessage(null);
  });

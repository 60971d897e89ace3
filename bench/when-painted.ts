declare global {
  /** In a benchmark's page: the time just after the first frame that was painted with `isDrawn` true. */
  function whenPainted(isDrawn: () => boolean): Promise<number>;
}

/** Runs in the page before the app. */
export function provideWhenPainted(): void {
  globalThis.whenPainted = (isDrawn) =>
    new Promise((resolve) => {
      const afterPaint = new MessageChannel();
      afterPaint.port1.onmessage = () => resolve(performance.now());
      // Sizes are reported between a frame's layout and its paint. The app often draws in an animation frame, and
      // asking for one from there would time the frame after it.
      const beforePaint = new ResizeObserver(() => {
        beforePaint.disconnect();
        afterPaint.port2.postMessage(null);
      });
      new MutationObserver((_, changes) => {
        if (!isDrawn()) return;
        changes.disconnect();
        beforePaint.observe(document.documentElement);
      }).observe(document, { attributeFilter: ['class'], characterData: true, childList: true, subtree: true });
    });
}

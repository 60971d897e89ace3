declare global {
  /** In a benchmark's page: resolves to the time just after the first frame for which `isDrawn` returned true. */
  function whenPainted(isDrawn: () => boolean): Promise<number>;
}

/** Runs in the page before the app: defines `whenPainted`. */
export function provideWhenPainted(): void {
  globalThis.whenPainted = (isDrawn) =>
    new Promise((resolve) => {
      const afterPaint = new MessageChannel();
      afterPaint.port1.onmessage = () => resolve(performance.now());
      // A `ResizeObserver` runs between a frame's layout and its paint. `requestAnimationFrame` could measure the next
      // frame instead, because the app often renders in an animation frame itself.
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

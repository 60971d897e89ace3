import { afterRenderEffect, signal, type ElementRef, type Signal } from '@angular/core';
import { observeSize } from '@core/device/browser/observe-size';

/**
 * Tracks whether a row can be scrolled back or forward, for the arrow buttons next to the row. Call `measure` on the
 * row's `scroll` event.
 */
export function trackScrollLimits(row: Signal<ElementRef<Element>>) {
  const canGoBack = signal(false);
  const canGoForward = signal(false);
  const measure = () => {
    const { scrollLeft, scrollWidth, clientWidth } = row().nativeElement;
    // In right-to-left languages, `scrollLeft` is zero or negative.
    const position = Math.abs(scrollLeft);
    canGoBack.set(position >= 1);
    canGoForward.set(scrollWidth - clientWidth - position >= 1);
  };
  afterRenderEffect((onCleanup) => {
    const subscription = observeSize(row().nativeElement).subscribe(measure);
    onCleanup(() => subscription.unsubscribe());
  });
  return { canGoBack: canGoBack.asReadonly(), canGoForward: canGoForward.asReadonly(), measure };
}

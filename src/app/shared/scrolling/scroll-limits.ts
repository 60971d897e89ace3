import { afterRenderEffect, signal, type ElementRef, type Signal } from '@angular/core';
import { observeSize } from '@core/device/browser/observe-size';

/** Which ways a row can be scrolled, for the arrows beside it. `measure` is for its "scroll" event. */
export function trackScrollLimits(row: Signal<ElementRef<Element>>) {
  const canGoBack = signal(false);
  const canGoForward = signal(false);
  const measure = () => {
    const { scrollLeft, scrollWidth, clientWidth } = row().nativeElement;
    // Right to left, the position counts down from zero.
    const position = Math.abs(scrollLeft);
    canGoBack.set(position >= 1);
    canGoForward.set(scrollWidth - clientWidth - position >= 1);
  };
  afterRenderEffect((onCleanup) => {
    const watching = observeSize(row().nativeElement).subscribe(measure);
    onCleanup(() => watching.unsubscribe());
  });
  return { canGoBack: canGoBack.asReadonly(), canGoForward: canGoForward.asReadonly(), measure };
}

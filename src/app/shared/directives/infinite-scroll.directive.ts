import { DestroyRef, Directive, ElementRef, inject, input, output } from '@angular/core';

const PAUSE_MS = 2000;

/** On a scrolling container: asks for the next page near its end, at most once in two seconds. */
@Directive({ selector: '[pvInfiniteScroll]' })
export class InfiniteScrollDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private askedAt = -Infinity;

  readonly pvInfiniteScrollDirection = input<'vertical' | 'horizontal'>('vertical');
  readonly pvInfiniteScrollThreshold = input(0.9);
  readonly pvInfiniteScrollIsLoading = input(false);
  readonly pvInfiniteScrollHasReachedEnd = input(false);
  readonly pvInfiniteScrollReachEnd = output();

  constructor() {
    // Not a host listener, which would check the view on every scroll event.
    const listener = () => this.onScroll();
    this.host.addEventListener('scroll', listener, { passive: true });
    inject(DestroyRef).onDestroy(() => this.host.removeEventListener('scroll', listener));
  }

  private onScroll(): void {
    if (this.pvInfiniteScrollHasReachedEnd() || this.pvInfiniteScrollIsLoading()) return;
    if (Date.now() - this.askedAt <= PAUSE_MS) return;

    const { host } = this;
    // Right-to-left rows count their offset downwards from zero.
    const [position, length] =
      this.pvInfiniteScrollDirection() === 'vertical'
        ? [host.scrollTop + host.clientHeight, host.scrollHeight]
        : [Math.abs(host.scrollLeft) + host.clientWidth, host.scrollWidth];
    if (position <= length * this.pvInfiniteScrollThreshold()) return;

    this.askedAt = Date.now();
    this.pvInfiniteScrollReachEnd.emit();
  }
}

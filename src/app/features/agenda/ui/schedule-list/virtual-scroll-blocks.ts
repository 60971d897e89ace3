import {
  afterRenderEffect,
  computed,
  DestroyRef,
  inject,
  linkedSignal,
  type ElementRef,
  type Signal,
} from '@angular/core';
import { injectIsPrinting } from '@core/device/browser/is-printing';

/** With at most this many blocks, all are rendered, so that screen readers and the browser's search find every card. */
const VIRTUAL_SCROLL_THRESHOLD = 6;

/**
 * Selects which blocks of a long list to render. The other blocks are empty boxes of the same height. The first frame
 * contains only the initially visible blocks. Later frames contain the visible blocks and their neighbours, so that the
 * tab key always finds the next card.
 */
export class VirtualScrollBlocks {
  private readonly visibleBlocks = this.untilReset<ReadonlySet<number> | undefined>(() => undefined);
  private readonly heights = this.untilReset(() => new Map<number, number>());
  readonly focused = this.untilReset<number[]>(() => []);

  /** `false` in the first frame, which contains only `initialBlocks`. */
  readonly isSettled = computed(() => !!this.visibleBlocks());

  private readonly isPrinting = injectIsPrinting();

  readonly renderedBlocks = computed((): ReadonlySet<number> => {
    if (this.isPrinting()) return new Set(this.list.boxes().keys());
    const visible = [...(this.visibleBlocks() ?? [])];
    if (visible.length > 0 && this.list.boxes().length <= VIRTUAL_SCROLL_THRESHOLD)
      return new Set(this.list.boxes().keys());
    const near = [...visible, ...this.focused()].flatMap((index) => [index - 1, index, index + 1]);
    return new Set([...this.list.initialBlocks(), ...near]);
  });

  constructor(
    private readonly list: {
      boxes: Signal<readonly ElementRef<HTMLElement>[]>;
      initialBlocks: Signal<readonly number[]>;
      /** When this changes, the list is rendered again, starting with `initialBlocks`. */
      resetKey: Signal<unknown>;
    },
  ) {
    const observer = new IntersectionObserver((entries) => this.updateVisibleBlocks(entries));
    afterRenderEffect(() => {
      list.resetKey();
      // Restarts the observer, so that it reports every box, even if the box hasn't moved.
      observer.disconnect();
      for (const { nativeElement } of list.boxes()) observer.observe(nativeElement);
    });
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  /** In pixels. `undefined` for a block that has not been rendered yet. */
  heightOf(index: number): number | undefined {
    return this.heights().get(index);
  }

  private updateVisibleBlocks(entries: IntersectionObserverEntry[]): void {
    const boxes: Element[] = this.list.boxes().map(({ nativeElement }) => nativeElement);
    for (const index of this.renderedBlocks()) {
      const box = boxes[index];
      if (box) this.heights().set(index, box.getBoundingClientRect().height);
    }

    const visible = new Set(this.visibleBlocks());
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) visible.add(boxes.indexOf(target));
      else visible.delete(boxes.indexOf(target));
    }
    this.visibleBlocks.set(visible);
  }

  private untilReset<Value>(initial: () => Value) {
    return linkedSignal({ source: () => this.list.resetKey(), computation: initial });
  }
}

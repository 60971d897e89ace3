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

/** Up to this number, all blocks are drawn, so that screen readers and the browser's search find every card. */
const DRAWN_WHOLE_UP_TO = 6;

/**
 * Selects which blocks of a long list to draw. The other blocks are empty boxes of the same height. The first frame
 * contains only the initially visible blocks. Later frames contain the visible blocks and their neighbours, so that the
 * tab key always finds the next card.
 */
export class VirtualScrollBlocks {
  private readonly onScreen = this.untilReset<ReadonlySet<number> | undefined>(() => undefined);
  private readonly heights = this.untilReset(() => new Map<number, number>());
  readonly focused = this.untilReset<number[]>(() => []);

  /** False for the first frame. */
  readonly settled = computed(() => !!this.onScreen());

  private readonly isPrinting = injectIsPrinting();

  readonly drawn = computed((): ReadonlySet<number> => {
    if (this.isPrinting()) return new Set(this.list.boxes().keys());
    const onScreen = [...(this.onScreen() ?? [])];
    if (onScreen.length > 0 && this.list.boxes().length <= DRAWN_WHOLE_UP_TO) return new Set(this.list.boxes().keys());
    const near = [...onScreen, ...this.focused()].flatMap((index) => [index - 1, index, index + 1]);
    return new Set([...this.list.initialBlocks(), ...near]);
  });

  constructor(
    private readonly list: {
      boxes: Signal<readonly ElementRef<HTMLElement>[]>;
      initialBlocks: Signal<readonly number[]>;
      /** When this changes, the list is drawn anew, starting with `initialBlocks`. */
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

  /** In pixels. `undefined` for a block that has not been drawn yet. */
  heightOf(index: number): number | undefined {
    return this.heights().get(index);
  }

  private updateVisibleBlocks(entries: IntersectionObserverEntry[]): void {
    const boxes: Element[] = this.list.boxes().map(({ nativeElement }) => nativeElement);
    for (const index of this.drawn()) {
      const box = boxes[index];
      if (box) this.heights().set(index, box.getBoundingClientRect().height);
    }

    const onScreen = new Set(this.onScreen());
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) onScreen.add(boxes.indexOf(target));
      else onScreen.delete(boxes.indexOf(target));
    }
    this.onScreen.set(onScreen);
  }

  private untilReset<Value>(initial: () => Value) {
    return linkedSignal({ source: () => this.list.resetKey(), computation: initial });
  }
}

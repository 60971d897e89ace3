import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { observeSize } from '@core/device/browser/observe-size';
import { animationFrameScheduler, auditTime, merge } from 'rxjs';

/** Returns the position of each item: below the shortest column so far, or below the first of equally short columns. */
export function placeInColumns(heights: readonly number[], columns: number, gap: number) {
  const ends = new Array<number>(columns).fill(0);
  return heights.map((height) => {
    const top = Math.min(...ends);
    const column = ends.indexOf(top);
    ends[column] = top + height + gap;
    return { column, top };
  });
}

/**
 * A masonry layout: packs the children of a grid into columns, in document order. Set `--pv-masonry-columns` and `gap`
 * in the style sheet. Bind `pvMasonry` to the rendered rows, so that a change of the rows triggers a new layout.
 */
@Directive({
  selector: '[pvMasonry]',
  host: {
    class: 'pv-masonry',
    style: `display: grid; align-items: start;
      grid-template-columns: repeat(var(--pv-masonry-columns, 1), minmax(0, 1fr))`,
  },
})
export class MasonryDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly pvMasonry = input.required<unknown>();

  constructor() {
    afterRenderEffect((onCleanup) => {
      this.pvMasonry();
      const items = [...this.host.children] as HTMLElement[];
      this.layOut(items);
      // Waits for the next frame, because moving items in the observer's callback would trigger the observer again.
      const resizing = merge(...[this.host, ...items].map(observeSize))
        .pipe(auditTime(0, animationFrameScheduler))
        .subscribe(() => this.layOut(items));
      onCleanup(() => resizing.unsubscribe());
    });
  }

  private layOut(items: HTMLElement[]): void {
    const style = getComputedStyle(this.host);
    const columns = Number(style.getPropertyValue('--pv-masonry-columns')) || 1;
    const heights = items.map(({ offsetHeight }) => offsetHeight);
    placeInColumns(heights, columns, parseFloat(style.rowGap) || 0).forEach(({ column, top }, index) => {
      items[index]?.style.setProperty('grid-area', `1 / ${column + 1}`);
      items[index]?.style.setProperty('margin-block-start', `${top}px`);
    });
  }
}

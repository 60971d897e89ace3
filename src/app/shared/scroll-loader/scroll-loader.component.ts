import { afterRenderEffect, Component, input, output, viewChild, type ElementRef } from '@angular/core';
import type { ScrollPosition } from '@core/paging/page-window';
import { LoadingSpinnerComponent } from '../loading-spinner/loading-spinner.component';
import { scrollParent } from '../scrolling/scroll-anchor';

/** Stands at an end of a list that has more to load, and says when the user comes within 100 px of it. */
@Component({
  selector: 'pv-scroll-loader',
  imports: [LoadingSpinnerComponent],
  template: `
    <div #reach class="reach" [class]="position()"></div>
    @if (loading()) {
      <pv-loading-spinner />
    }
  `,
  styleUrl: './scroll-loader.component.scss',
})
export class ScrollLoaderComponent {
  private readonly reach = viewChild.required<ElementRef<Element>>('reach');

  /** The rows held. When they change and the end is still in sight it asks again; after a failure, only a scroll does. */
  readonly rows = input.required<unknown>();
  readonly loading = input.required<boolean>();
  readonly position = input<ScrollPosition>('bottom');
  readonly reached = output();

  constructor() {
    afterRenderEffect((onCleanup) => {
      this.rows();
      const reach = this.reach().nativeElement;
      let inSight = false;
      const observer = new IntersectionObserver((entries) => {
        inSight = entries.at(-1)?.isIntersecting ?? false;
        if (inSight && !this.loading()) this.reached.emit();
      });
      // Observing afresh gives a report for where the list stands after the scroll, not before it.
      const onScroll = () => {
        if (!inSight || this.loading()) return;
        observer.unobserve(reach);
        observer.observe(reach);
      };

      observer.observe(reach);
      const scroller = scrollParent(reach);
      scroller?.addEventListener('scroll', onScroll, { passive: true });
      onCleanup(() => {
        observer.disconnect();
        scroller?.removeEventListener('scroll', onScroll);
      });
    });
  }
}

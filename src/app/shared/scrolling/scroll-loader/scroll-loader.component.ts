import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { elapsedMs } from '@core/util/time/elapsed';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '../../loading-spinner/loading-spinner.component';
import { scrollParents } from '../scroll-anchor';

/**
 * For so long after a page has failed, a scroll does not ask for it again. The list may run on by itself, or move
 * because its placeholders have gone.
 */
const PAUSE_MS = 500;

/**
 * Stands at an end of a list that has more to load, and says when the user comes near it: within 100 px, or within 300
 * px of the end of a row that scrolls sideways. Where a page has failed, it offers to try again.
 */
@Component({
  selector: 'pv-scroll-loader',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  template: `
    <div #reach class="reach"></div>
    @if (hasFailed()) {
      <button type="button" (click)="ask()">
        <span class="material-icons" aria-hidden="true">refresh</span>
        {{ 'SHARED_TRY_AGAIN' | translate }}
      </button>
    } @else if (loading() && !hideSpinner()) {
      <pv-loading-spinner hideRetry />
    }
  `,
  styleUrl: './scroll-loader.component.scss',
  host: { '[class]': 'position()', '[class.bare]': 'hideSpinner()', '[class.failed]': 'hasFailed()' },
})
export class ScrollLoaderComponent {
  // The watched element is as large as the distance from which the next page is asked for. A margin around the end of
  // the list would count for the nearest scroller only, and a row far down a page would load before it is on screen.
  private readonly reach = viewChild.required<ElementRef<Element>>('reach');

  /**
   * The rows held. When they change and the end is still in sight it asks again; after a failure, only a scroll does.
   */
  readonly rows = input.required<unknown>();
  readonly loading = input.required<boolean>();
  readonly position = input<ScrollPosition | 'end'>('bottom');
  /** Set if the list itself shows that it is loading. The loader then takes no space. */
  readonly hideSpinner = input(false, { transform: booleanAttribute });
  /**
   * Needed only where a page may arrive and bring no rows, which otherwise counts as a failure, or where rows change
   * without one.
   */
  readonly failed = input<boolean>();
  readonly loadMore = output();

  /** Whether a page was asked for since the rows last changed. */
  private readonly isAsked = linkedSignal({ source: this.rows, computation: () => false });
  protected readonly hasFailed = computed(() => !this.loading() && (this.failed() ?? this.isAsked()));

  /** When a page was last asked for, or its loading ended. */
  private pagedAt = 0;

  constructor() {
    afterRenderEffect(() => {
      if (!this.loading()) this.pagedAt = Date.now();
    });

    afterRenderEffect((onCleanup) => {
      this.rows();
      const reach = this.reach().nativeElement;
      let inSight = false;
      let hasAsked = untracked(this.hasFailed);
      const observer = new IntersectionObserver((entries) => {
        inSight = entries.at(-1)?.isIntersecting ?? false;
        if (!inSight || hasAsked) return;
        hasAsked = true;
        if (this.loading()) return;
        this.ask();
      });
      const onScroll = () => {
        if (!hasAsked || this.loading() || elapsedMs(this.pagedAt) < PAUSE_MS) return;
        hasAsked = false;
        // Observing afresh gives a report for where the list stands after the scroll, not before it.
        observer.unobserve(reach);
        observer.observe(reach);
      };

      observer.observe(reach);
      // Listens to every scroller around it, since a row that fits the screen moves only when its page scrolls.
      const scrollers = scrollParents(reach);
      for (const scroller of scrollers) scroller.addEventListener('scroll', onScroll, { passive: true });
      onCleanup(() => {
        observer.disconnect();
        for (const scroller of scrollers) scroller.removeEventListener('scroll', onScroll);
      });
    });
  }

  protected ask(): void {
    this.isAsked.set(true);
    this.pagedAt = Date.now();
    this.loadMore.emit();
  }
}

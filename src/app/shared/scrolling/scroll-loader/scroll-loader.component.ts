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
 * If a page has failed to load, scrolling retries it only after this delay. Earlier scroll events may not come from the
 * user: the list may still be moving, or its placeholders may have been removed.
 */
const RETRY_DELAY_MS = 500;

/**
 * Place this where more of a list can load: at its top or bottom, or at the end of a horizontal list. Emits `loadMore`
 * when the user has scrolled to within 100 px of this end of the list, or 300 px in a horizontal list. After a failure,
 * shows a retry button.
 */
@Component({
  selector: 'pv-scroll-loader',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  template: `
    <div #sentinel class="reach"></div>
    @if (hasFailed()) {
      <button type="button" (click)="requestPage()">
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
  // An invisible element that covers the last 100 or 300 px of the list. When it scrolls into view, the
  // `IntersectionObserver` reports it, and the next page loads. The observer's `rootMargin` wouldn't do, because it
  // applies only to the nearest scroll container: a row of cards far down a page would load before it is visible.
  private readonly sentinel = viewChild.required<ElementRef<Element>>('sentinel');

  /**
   * The loaded rows. If the rows change and the end of the list is still visible, `loadMore` is emitted again. But
   * after a failure, only a scroll or the retry button emits it.
   */
  readonly rows = input.required<unknown>();
  readonly loading = input.required<boolean>();
  readonly position = input<ScrollPosition | 'end'>('bottom');
  /** Set if the list shows its own placeholders while it loads. This component then takes no space. */
  readonly hideSpinner = input(false, { transform: booleanAttribute });
  /**
   * Whether the last page has failed. By default, a page counts as failed if `rows` hasn't changed after loading. Set
   * this if a page may add no rows, or if `rows` also changes for other reasons.
   */
  readonly failed = input<boolean>();
  readonly loadMore = output();

  /** Whether a page has been requested since the rows last changed. */
  private readonly isRequested = linkedSignal({ source: this.rows, computation: () => false });
  protected readonly hasFailed = computed(() => !this.loading() && (this.failed() ?? this.isRequested()));

  /** The time at which a page was last requested or finished loading. */
  private lastPageAt = 0;

  constructor() {
    afterRenderEffect(() => {
      if (!this.loading()) this.lastPageAt = Date.now();
    });

    afterRenderEffect((onCleanup) => {
      this.rows();
      const sentinel = this.sentinel().nativeElement;
      let isVisible = false;
      let hasRequested = untracked(this.hasFailed);
      const observer = new IntersectionObserver((entries) => {
        isVisible = entries.at(-1)?.isIntersecting ?? false;
        if (!isVisible || hasRequested) return;
        hasRequested = true;
        if (this.loading()) return;
        this.requestPage();
      });
      const onScroll = () => {
        if (!hasRequested || this.loading() || elapsedMs(this.lastPageAt) < RETRY_DELAY_MS) return;
        hasRequested = false;
        // Observing the element again triggers the observer's callback, which then checks the element's new position.
        observer.unobserve(sentinel);
        observer.observe(sentinel);
      };

      observer.observe(sentinel);
      // Listens to all scroll containers around this element. A row of cards that fits the screen doesn't scroll, but
      // the page around the row does.
      const scrollers = scrollParents(sentinel);
      for (const scroller of scrollers) scroller.addEventListener('scroll', onScroll, { passive: true });
      onCleanup(() => {
        observer.disconnect();
        for (const scroller of scrollers) scroller.removeEventListener('scroll', onScroll);
      });
    });
  }

  protected requestPage(): void {
    this.isRequested.set(true);
    this.lastPageAt = Date.now();
    this.loadMore.emit();
  }
}

import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { hasMorePages, isPageLoading, type PageWindow, type ScrollPosition } from '@core/data/paging/page-window';
import { anchorRows, scrollParent } from './scroll-anchor';
import { ScrollLoaderComponent } from './scroll-loader/scroll-loader.component';

/**
 * Wraps the rows (list items) of a `PageWindow`. Shows a loader above or below the rows if there are more pages in that
 * direction. Keeps the visible rows in place when other rows are added or removed.
 */
@Component({
  selector: 'pv-page-window',
  imports: [ScrollLoaderComponent],
  template: `
    @let pages = pageWindow().pages;
    @let failedAt = pageWindow().hasFailed ? pageWindow().pending : undefined;
    @if (hasPagesAbove()) {
      <pv-scroll-loader
        position="top"
        [rows]="pages"
        [loading]="isPageLoading(pageWindow(), 'top')"
        [failed]="failedAt === 'top'"
        (loadMore)="requestPage('top')"
      />
    }
    <ng-content />
    @if (hasPagesBelow()) {
      <pv-scroll-loader
        [rows]="pages"
        [loading]="isPageLoading(pageWindow(), 'bottom')"
        [failed]="failedAt === 'bottom'"
        (loadMore)="requestPage('bottom')"
      />
    }
  `,
  styles: ':host { display: block; }',
})
export class PageWindowComponent implements OnChanges {
  private readonly host = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly pageWindow = input.required<PageWindow<unknown>>();
  /** Whether a banner is above the rows. If this changes, the visible rows stay in place, except at the very top. */
  readonly hasBanner = input(false);
  /** Emitted when the user scrolls near the top or bottom, if there are more pages there and none is loading. */
  readonly scrolledTo = output<ScrollPosition>();

  protected readonly isPageLoading = isPageLoading;
  protected readonly hasPagesAbove = computed(() => hasMorePages(this.pageWindow(), 'top'));
  protected readonly hasPagesBelow = computed(() => hasMorePages(this.pageWindow(), 'bottom'));

  // Remembers the rows' positions in this hook instead of an effect, because the old rows are still in the document
  // here.
  ngOnChanges({ pageWindow }: SimpleChanges<PageWindowComponent>): void {
    const previousWindow = pageWindow?.previousValue ?? this.pageWindow();
    // At the very top, new rows push the others down, so that the user sees them. Elsewhere, the visible rows stay in
    // place.
    if (hasMorePages(previousWindow, 'top') || (scrollParent(this.host)?.scrollTop ?? 0) > 0)
      afterNextRender(anchorRows(this.host), { injector: this.injector });
  }

  /** Returns the number of the page that contains the first visible row. */
  visiblePageNumber(): number {
    const viewTop = scrollParent(this.host)?.getBoundingClientRect().top ?? 0;
    const rows = Array.from(this.host.querySelectorAll('[data-row]'));
    let rowsAbove = rows.findIndex((row) => row.getBoundingClientRect().bottom > viewTop);
    const { first, pages } = this.pageWindow();
    return (
      first +
      Math.max(
        0,
        pages.findIndex(({ results }) => (rowsAbove -= results.length) < 0),
      )
    );
  }

  protected requestPage(position: ScrollPosition): void {
    if (!isPageLoading(this.pageWindow())) this.scrolledTo.emit(position);
  }
}

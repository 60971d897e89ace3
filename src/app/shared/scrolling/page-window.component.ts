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

/** Goes around the rows (list items) of a page window: a loader at each open end, and no jump when pages change. */
@Component({
  selector: 'pv-page-window',
  imports: [ScrollLoaderComponent],
  template: `
    @let pages = window().pages;
    @let failedAt = window().hasFailed ? window().pending : undefined;
    @if (hasAbove()) {
      <pv-scroll-loader
        position="top"
        [rows]="pages"
        [loading]="isPageLoading(window(), 'top')"
        [failed]="failedAt === 'top'"
        (loadMore)="ask('top')"
      />
    }
    <ng-content />
    @if (hasBelow()) {
      <pv-scroll-loader
        [rows]="pages"
        [loading]="isPageLoading(window(), 'bottom')"
        [failed]="failedAt === 'bottom'"
        (loadMore)="ask('bottom')"
      />
    }
  `,
  styles: ':host { display: block; }',
})
export class PageWindowComponent implements OnChanges {
  private readonly host = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly window = input.required<PageWindow<unknown>>();
  /** Whether a banner stands above the rows. It pushes them down only for a reader who is at the very top. */
  readonly hasBanner = input(false);
  /** Never while a page is on its way. */
  readonly scrolledTo = output<ScrollPosition>();

  protected readonly isPageLoading = isPageLoading;
  protected readonly hasAbove = computed(() => hasMorePages(this.window(), 'top'));
  protected readonly hasBelow = computed(() => hasMorePages(this.window(), 'bottom'));

  // Unlike an effect, this hook runs while the old rows are still in the document.
  ngOnChanges({ window }: SimpleChanges<PageWindowComponent>): void {
    const held = window?.previousValue ?? this.window();
    // A reader at the very top sees what is new there. For any other, the rows on screen stay where they are.
    if (hasMorePages(held, 'top') || (scrollParent(this.host)?.scrollTop ?? 0) > 0)
      afterNextRender(anchorRows(this.host), { injector: this.injector });
  }

  /** The number of the page whose rows are on screen. */
  visiblePageNumber(): number {
    const viewTop = scrollParent(this.host)?.getBoundingClientRect().top ?? 0;
    const rows = Array.from(this.host.querySelectorAll('[data-row]'));
    let above = rows.findIndex((row) => row.getBoundingClientRect().bottom > viewTop);
    const { first, pages } = this.window();
    return (
      first +
      Math.max(
        0,
        pages.findIndex(({ results }) => (above -= results.length) < 0),
      )
    );
  }

  protected ask(position: ScrollPosition): void {
    if (!isPageLoading(this.window())) this.scrolledTo.emit(position);
  }
}

import {
  afterNextRender,
  afterRenderEffect,
  Component,
  inject,
  Injector,
  input,
  output,
  signal,
  viewChild,
  type ElementRef,
  type OnChanges,
} from '@angular/core';
import { observeSize } from '@core/device/browser/observe-size';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { anchorRows } from '../scroll-anchor';

/**
 * A scroll container for a conversation. It scrolls to new items, unless the user has scrolled up. The page must set
 * the container's height.
 */
@Component({
  selector: 'pv-auto-scroll-bottom',
  imports: [TranslatePipe],
  templateUrl: './auto-scroll-bottom.component.html',
  styleUrl: './auto-scroll-bottom.component.scss',
})
export class AutoScrollBottomComponent implements OnChanges {
  private readonly injector = inject(Injector);
  private readonly scroller = viewChild.required<ElementRef<Element>>('scroller');
  private readonly content = viewChild.required<ElementRef<Element>>('content');
  private isRendered = false;

  /**
   * The records of the list items inside. When they change, the container scrolls to the bottom. But if the user has
   * scrolled up, the visible items stay in place.
   */
  readonly items = input.required<readonly unknown[]>();
  /** The distance from the bottom, in pixels, up to which the container still scrolls to new items. */
  readonly threshold = input(100);
  readonly shouldScroll = input(true);
  /** Stops scrolling to new items, for example while an item's menu is open. */
  readonly isPaused = input(false);
  readonly scrollToBottomClicked = output();

  readonly isAtBottom = signal(true);

  constructor() {
    afterNextRender(() => {
      this.isRendered = true;
      this.scrollToBottom();
    });
    // Scrolls again when the sizes change, such as when the phone's keyboard opens or an image loads.
    afterRenderEffect((onCleanup) => {
      const sizes = [this.scroller(), this.content()].map(({ nativeElement }) => observeSize(nativeElement));
      const subscription = merge(...sizes).subscribe(() =>
        this.followsNewItems() ? this.scrollToBottom() : this.measure(),
      );
      onCleanup(() => subscription.unsubscribe());
    });
  }

  ngOnChanges(): void {
    if (!this.isRendered) return;
    const restorePosition = this.followsNewItems()
      ? () => this.scrollToBottom()
      : anchorRows(this.content().nativeElement);
    afterNextRender(restorePosition, { injector: this.injector });
  }

  protected measure(): void {
    if (this.isPaused()) return;
    const { scrollTop, clientHeight, scrollHeight } = this.scroller().nativeElement;
    this.isAtBottom.set(scrollTop + clientHeight > scrollHeight - this.threshold());
  }

  protected onButtonClick(): void {
    this.scrollToBottomClicked.emit();
    this.scrollToBottom();
  }

  private followsNewItems(): boolean {
    return this.isAtBottom() && this.shouldScroll() && !this.isPaused();
  }

  private scrollToBottom(): void {
    const scroller = this.scroller().nativeElement;
    scroller.scrollTop = scroller.scrollHeight;
  }
}

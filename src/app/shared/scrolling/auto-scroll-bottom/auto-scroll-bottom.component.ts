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

/** The scroller of a conversation: it follows new items until the user scrolls up to read. The page sets its height. */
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
  private drawn = false;

  /** The records behind the list items inside. When they change, the view follows to the bottom, or holds its place. */
  readonly items = input.required<readonly unknown[]>();
  /** Within so many pixels of the bottom, the view still follows. */
  readonly threshold = input(100);
  readonly shouldScroll = input(true);
  /** Stops scrolling to new rows, for example while a row's menu is open. */
  readonly isPaused = input(false);
  readonly scrollToBottomClicked = output();

  /** Whether the view is at the bottom. */
  readonly isAtBottom = signal(true);

  constructor() {
    afterNextRender(() => {
      this.drawn = true;
      this.scrollToBottom();
    });
    // The sizes change when the keyboard opens, or when a picture arrives.
    afterRenderEffect((onCleanup) => {
      const sizes = [this.scroller(), this.content()].map(({ nativeElement }) => observeSize(nativeElement));
      const watching = merge(...sizes).subscribe(() => (this.follows() ? this.scrollToBottom() : this.measure()));
      onCleanup(() => watching.unsubscribe());
    });
  }

  ngOnChanges(): void {
    if (!this.drawn) return;
    const settle = this.follows() ? () => this.scrollToBottom() : anchorRows(this.content().nativeElement);
    afterNextRender(settle, { injector: this.injector });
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

  private follows(): boolean {
    return this.isAtBottom() && this.shouldScroll() && !this.isPaused();
  }

  private scrollToBottom(): void {
    const scroller = this.scroller().nativeElement;
    scroller.scrollTop = scroller.scrollHeight;
  }
}

import { Component, input, output, viewChild, type ElementRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { scrollInlineBy } from '@shared/scrolling/scroll-behavior';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import type { Video } from '../../data/video.model';
import { VideoCardComponent } from '../video-card/video-card.component';

/** Video cards in a horizontal scroller, with arrow buttons. Projected content is placed above the buttons. */
@Component({
  selector: 'pv-video-row',
  imports: [ScrollLoaderComponent, TranslatePipe, VideoCardComponent],
  templateUrl: './video-row.component.html',
  styleUrl: './video-row.component.scss',
  host: { '[class.titled]': 'heading()' },
})
export class VideoRowComponent {
  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');

  readonly videos = input.required<readonly Video[]>();
  readonly isLoading = input.required<boolean>();
  readonly hasReachedEnd = input.required<boolean>();
  readonly heading = input<string>();
  readonly cardWidth = input(150);
  /** Whether the mouse wheel scrolls the row instead of the page. */
  readonly scrollOnWheel = input(false);
  readonly nextPage = output();

  protected step(direction: 1 | -1): void {
    const row = this.row().nativeElement;
    scrollInlineBy(row, (direction * row.clientWidth) / 2);
  }

  protected onWheel(event: WheelEvent): void {
    // Leaves horizontal swipes on a touchpad to the browser, and also the wheel with Ctrl, which zooms.
    if (!this.scrollOnWheel() || event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    event.preventDefault();
    scrollInlineBy(this.row().nativeElement, event.deltaY, 'instant');
  }
}

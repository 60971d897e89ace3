import { Component, computed, input, output } from '@angular/core';
import { appendDimensions } from '@core/content/images/image-dimensions';
import { cssUrl } from '@core/content/links/css-url';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import type { LiveStream } from '../../data/live-stream.model';
import { LiveStreamStatusComponent } from '../live-stream-status.component';

/** Returns a CSS `url()` with the image size added to the poster's URL. Keeps query parameters, such as a signature. */
export function posterBackground(poster: string): string {
  return cssUrl(appendDimensions(poster, 744, 220));
}

@Component({
  selector: 'pv-live-stream-list',
  imports: [DateFormatPipe, LiveStreamStatusComponent, TranslatePipe],
  templateUrl: './live-stream-list.component.html',
  styleUrl: './live-stream-list.component.scss',
})
export class LiveStreamListComponent {
  readonly streams = input.required<readonly LiveStream[]>();
  /** Already translated. */
  readonly title = input.required<string>();
  readonly viewStream = output<LiveStream>();

  /**
   * The title with a capital letter at the start of each word. Angular's `TitleCasePipe` isn't used, because its
   * regular expression lists all Unicode letters, and would enlarge the initial bundle.
   */
  protected readonly heading = computed(() =>
    this.title().replace(/\p{L}\S*/gu, (word) => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()),
  );
  protected readonly posterBackground = posterBackground;
}

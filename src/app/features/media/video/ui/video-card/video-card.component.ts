import { Component, computed, input, linkedSignal } from '@angular/core';
import { sizedImageUrl } from '@core/content/images/image-dimensions';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { DurationPipe } from '@shared/pipes/duration.pipe';
import { CounterComponent } from '../../../ui/counter.component';
import type { Video } from '../../data/video.model';
import { PlayVideoOverlayComponent } from '../play-video-overlay.component';

@Component({
  selector: 'pv-video-card',
  imports: [CounterComponent, DurationPipe, LoadingSpinnerComponent, PlayVideoOverlayComponent, TranslatePipe],
  template: `
    <div class="poster">
      @if (image() !== 'missing') {
        <img
          class="pv-fill"
          loading="lazy"
          [src]="src()"
          [alt]="'VOD_VIDEO_CARD_ALT' | translate"
          (load)="image.set('loaded')"
          (error)="image.set('missing')"
        />
      }
      @if (image() === 'loading') {
        <pv-loading-spinner hideRetry class="pv-delay-fade-in" />
      }
      <pv-play-video-overlay class="pv-fill" [video]="video()" [size]="64" [showIcon]="image() !== 'loading'" />
    </div>
    <h3>{{ video().title }}</h3>
    <p class="facts">
      <span class="duration">{{ video().duration | duration }}</span>
      <pv-counter name="VOD_ARIA_VIEW_COUNT" icon="visibility" [count]="video().view_count" />
      <pv-counter name="VOD_ARIA_LIKE_COUNT" icon="favorite_border" [count]="video().like_count" />
    </p>
  `,
  styleUrl: './video-card.component.scss',
  host: { '[style.inline-size.px]': 'width()' },
})
export class VideoCardComponent {
  readonly video = input.required<Video>();
  readonly width = input.required<number>();

  protected readonly src = computed(() => sizedImageUrl(this.video().poster || this.video().thumbnail, 400));
  protected readonly image = linkedSignal<'loading' | 'loaded' | 'missing'>(() => (this.src() ? 'loading' : 'missing'));
}

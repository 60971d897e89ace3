import { Component, input } from '@angular/core';
import { CounterComponent } from '../../../ui/counter.component';
import type { Video } from '../../data/video.model';
import { BannerGradientDirective } from '../banner-gradient.directive';
import { PlayVideoOverlayComponent } from '../play-video-overlay.component';

@Component({
  selector: 'pv-featured-video-banner',
  imports: [BannerGradientDirective, CounterComponent, PlayVideoOverlayComponent],
  template: `
    @let video = featuredVideo();
    <div class="panel" [pvBannerGradient]="video.poster || video.thumbnail">
      <pv-play-video-overlay [video]="video" [size]="115" />
      <div class="texts">
        <h1>{{ video.title }}</h1>
        <p>{{ video.short_description }}</p>
        <p class="metrics">
          <pv-counter name="VOD_ARIA_VIEW_COUNT" icon="visibility" [count]="video.view_count" />
          <pv-counter name="VOD_ARIA_LIKE_COUNT" icon="favorite_border" [count]="video.like_count" />
        </p>
      </div>
    </div>
  `,
  styleUrl: './featured-video-banner.component.scss',
})
export class FeaturedVideoBannerComponent {
  readonly featuredVideo = input.required<Video>();
}

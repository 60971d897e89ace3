import { Component, input } from '@angular/core';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { TweetMedia } from '../data/social-media.model';

@Component({
  selector: 'pv-tweet-media',
  imports: [UnlessBrokenPipe],
  template: `
    @for (item of media(); track item) {
      <div>
        @if (item.type === 'photo') {
          @if (item.media_url_https | unlessBroken; as src) {
            <img alt="" loading="lazy" [src]="src" />
          }
        } @else if (item.type === 'video' || item.type === 'animated_gif') {
          @if (item.video_info?.variants?.at(0)?.url; as url) {
            <video controls playsinline preload="none" [poster]="item.media_url_https">
              <source type="video/mp4" [src]="url" />
            </video>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 2px;
      overflow: hidden;
      border-radius: var(--pv-radius-medium);
    }

    div {
      flex: 1 1 40%;
      min-inline-size: 0;
    }

    img,
    video {
      display: block;
      inline-size: 100%;
      min-block-size: 100%;
      aspect-ratio: auto 16 / 9;
    }

    img {
      object-fit: cover;
    }
  `,
})
export class TweetMediaComponent {
  readonly media = input.required<readonly TweetMedia[]>();
}

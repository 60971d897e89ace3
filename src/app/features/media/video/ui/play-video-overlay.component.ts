import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Video } from '../data/video.model';
import { VodFacadeService } from '../data/vod-facade.service';
import { VodActions } from '../data/vod.actions';

/** A play button that fills its host. The parent places it over a poster. */
@Component({
  selector: 'pv-play-video-overlay',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      [attr.aria-label]="('VOD_ARIA_SHOW_VIDEO' | translate) + ': ' + (video().title || '')"
      (click)="play()"
    >
      @if (showIcon()) {
        <span class="material-icons" aria-hidden="true" [style.font-size.px]="size()">play_circle_filled</span>
      }
    </button>
  `,
  styles: `
    :host,
    button {
      display: grid;
    }

    button {
      place-items: center;
      border-radius: var(--pv-radius-medium);
      outline-offset: -4px;

      &:hover .material-icons {
        color: #fff;
        scale: 1.1;
      }
    }

    .material-icons {
      color: rgb(255 255 255 / 85%);
      filter: drop-shadow(0 2px 8px rgb(0 0 0 / 45%));
      transition: scale var(--pv-motion-fast);
    }
  `,
})
export class PlayVideoOverlayComponent {
  private readonly vod = inject(VodFacadeService);

  readonly video = input.required<Video>();
  readonly size = input.required<number>();
  readonly showIcon = input(true);

  protected play(): void {
    this.vod.dispatch(VodActions.playVideo({ video: this.video() }));
  }
}

import { Component, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { FabButtonComponent } from '../../../ui/fab-button/fab-button.component';
import { VideoApiService } from '../../data/video-api.service';
import type { PlaybackTokens, Video } from '../../data/video.model';
import { VodFacadeService } from '../../data/vod-facade.service';
import { VodActions } from '../../data/vod.actions';
import { MuxPlayerComponent } from '../../ui/mux-player/mux-player.component';

@Component({
  selector: 'pv-vod-video-page',
  imports: [FabButtonComponent, LoadingSpinnerComponent, MuxPlayerComponent],
  template: `
    @if (active(); as active) {
      @let video = active.video;
      <article class="pv-fade-in">
        <pv-mux-player
          [autoPlay]="true"
          [playbackTokens]="active.playbackTokens"
          [fetchNewTokens]="fetchNewTokens"
          [contentId]="video.id"
          [contentTitle]="video.title"
        />
        <div class="details">
          <div class="texts">
            <h1>{{ video.title }}</h1>
            <p>{{ video.short_description }}</p>
          </div>
          <div class="metrics">
            <pv-fab-button
              name="VOD_ARIA_VIEW_COUNT"
              icon="visibility"
              [interactive]="false"
              [label]="video.view_count"
            />
            <pv-fab-button
              name="VOD_ARIA_LIKE"
              icon="favorite"
              inactiveIcon="favorite_border"
              [inactive]="!video.liked"
              [label]="video.like_count"
              (clicked)="toggleLike(video)"
            />
          </div>
        </div>
      </article>
    } @else {
      <pv-loading-spinner class="pv-delay-fade-in" />
    }
  `,
  styleUrl: './vod-video-page.component.scss',
})
export class VodVideoPageComponent {
  private readonly api = inject(VideoApiService);
  private readonly appName = injectAppName();
  private readonly vod = inject(VodFacadeService);

  protected readonly active = toSignal(this.vod.getActiveVideo(), { requireSync: true });
  protected readonly fetchNewTokens = ({ playback_id }: PlaybackTokens) =>
    this.api.renewPlaybackTokens(this.appName(), this.active()?.video.id ?? NaN, playback_id);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.vod.dispatch(VodActions.leaveVideoPage()));
  }

  protected toggleLike({ id: videoId, liked }: Video): void {
    this.vod.dispatch(liked ? VodActions.unlikeVideo({ videoId }) : VodActions.likeVideo({ videoId }));
  }
}

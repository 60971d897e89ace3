import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { map, of, switchMap, type Observable } from 'rxjs';
import type { PlaybackId, PlaybackTokens, Video } from './video.model';

/** Thrown if the video service is still processing the video, or no longer has it. */
export class NoPlaybackIdsError extends Error {
  override message = 'Playback ids not found';
}

@Service()
export class VideoApiService {
  private readonly api = inject(ApiClient);

  getVideo(appName: string, videoId: number): Observable<Video> {
    return this.api.get(appName, apiPath`/videos/${videoId}/`);
  }

  getPlaybackIds(appName: string, videoId: number): Observable<PlaybackId[]> {
    return this.api.get(appName, apiPath`/videos/${videoId}/playback-ids/`);
  }

  getPlaybackTokens(appName: string, videoId: number, playbackId: string): Observable<PlaybackTokens> {
    return this.api.get(appName, apiPath`/videos/${videoId}/playback-ids/${playbackId}/get-playback-tokens/`);
  }

  /** For automatic retries of a player. If the server denies access, emits `undefined` and reports no error. */
  renewPlaybackTokens(appName: string, videoId: number, playbackId: string): Observable<PlaybackTokens | undefined> {
    return this.api.getIfAllowed(appName, apiPath`/videos/${videoId}/playback-ids/${playbackId}/get-playback-tokens/`);
  }

  /**
   * Like `renewPlaybackTokens`, for the video's first playback id. If the video has no playback id, emits the tokens of
   * `fallback$`.
   */
  renewVideoTokens(
    appName: string,
    videoId: number,
    fallback$: Observable<PlaybackTokens | undefined> = of(undefined),
  ): Observable<PlaybackTokens | undefined> {
    return this.api.getIfAllowed<PlaybackId[]>(appName, apiPath`/videos/${videoId}/playback-ids/`).pipe(
      switchMap((ids) => {
        const id = ids?.[0]?.playback_id;
        return id ? this.renewPlaybackTokens(appName, videoId, id) : fallback$;
      }),
    );
  }

  /**
   * Emits the tokens for the video's first playback id or, if the video has no playback id, those of `fallback$`. Fails
   * with `NoPlaybackIdsError` if `fallback$` emits no tokens either.
   */
  getVideoTokens(
    appName: string,
    videoId: number,
    fallback$: Observable<PlaybackTokens | undefined> = of(undefined),
  ): Observable<PlaybackTokens> {
    return this.getPlaybackIds(appName, videoId).pipe(
      switchMap(([first]) =>
        first?.playback_id ? this.getPlaybackTokens(appName, videoId, first.playback_id) : fallback$,
      ),
      map((tokens) => {
        if (!tokens) throw new NoPlaybackIdsError();
        return tokens;
      }),
    );
  }
}

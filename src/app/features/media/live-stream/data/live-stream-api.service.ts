import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { modulePath } from '@core/api/http/module-path';
import type { PlaybackTokens } from '../../video/data/video.model';
import type { LiveStream, LiveStreamModuleSettings } from './live-stream.model';

@Service()
export class LiveStreamApiService {
  private readonly api = inject(ApiClient);

  fetchSingleLiveStream(appName: string, streamId: number) {
    return this.api.get<LiveStream>(appName, apiPath`/live-streams/${streamId}/`);
  }

  /** For pages that can do without the stream. If the server denies access, emits `undefined`. */
  fetchLiveStreamIfAllowed(appName: string, streamId: number) {
    return this.api.getIfAllowed<LiveStream>(appName, apiPath`/live-streams/${streamId}/`);
  }

  fetchPlaybackTokens(appName: string, streamId: number) {
    return this.api.get<PlaybackTokens>(appName, apiPath`/live-streams/${streamId}/get-playback-tokens/`);
  }

  /**
   * For automatic retries of a player. If the server denies access, emits `undefined` and neither reports the error nor
   * opens the login page.
   */
  renewPlaybackTokens(appName: string, streamId: number) {
    return this.api.getIfAllowed<PlaybackTokens>(appName, apiPath`/live-streams/${streamId}/get-playback-tokens/`);
  }

  /** Returns the streams of all the event's modules. */
  getLiveStreams(appName: string) {
    return this.api.get<LiveStream[]>(appName, apiPath`/live-streams/`);
  }

  getLiveStreamModule(appName: string, moduleId: number) {
    return this.api.get<LiveStreamModuleSettings>(appName, modulePath('livestream', moduleId));
  }
}

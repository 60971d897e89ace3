import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import type { LiveStream, LiveStreamModuleSettings } from './live-stream.model';

export const LiveStreamListPageActions = createActionGroup({
  source: 'Livestream List Page',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    'Leave Page': emptyProps(),
    'Submit Search': props<{ searchTerm: string }>(),
    'View Stream': props<{ streamId: number }>(),
    'Refresh Page Data': props<{ moduleId: number }>(),
  },
});

export const LiveStreamPageActions = createActionGroup({
  source: 'Livestream Page',
  events: {
    'Enter Page': props<{ streamId: number }>(),
    'Leave Page': emptyProps(),
    /**
     * Set `isFromMessage` if a realtime message has reported the change. All clients get that message simultaneously,
     * so they stagger their requests.
     */
    'Stream Changed': props<{ stream: LiveStream; isFromMessage?: boolean }>(),
  },
});

export const LiveStreamApiActions = createActionGroup({
  source: 'Live Stream Api',
  events: {
    'Get Live Streams Page Data Success': props<{
      liveStreams: LiveStream[];
      liveStreamModule: LiveStreamModuleSettings;
    }>(),
    'Get Live Streams Page Data Failure': props<{ error: unknown }>(),
    'Get Live Stream Success': props<{ stream: LiveStream }>(),
    'Get Live Stream Failure': props<{ error: unknown }>(),
    'Get Playback Tokens Success': props<{ tokens: PlaybackTokens }>(),
    'Get Playback Tokens Failure': props<{ error: unknown }>(),
  },
});

import { createActionGroup, emptyProps, props } from '@ngrx/store';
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

export const LiveStreamApiActions = createActionGroup({
  source: 'Live Stream Api',
  events: {
    'Get Live Streams Page Data Success': props<{
      liveStreams: LiveStream[];
      liveStreamModule: LiveStreamModuleSettings;
    }>(),
    'Get Live Streams Page Data Failure': props<{ error: unknown }>(),
  },
});

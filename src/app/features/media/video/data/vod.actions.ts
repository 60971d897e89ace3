import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { Video } from './video.model';
import type { ActiveVideo, VodModule } from './vod.model';

export const VodActions = createActionGroup({
  source: 'VOD',
  events: {
    'Get VOD Module': props<{ moduleId: number }>(),
    'Get VOD Module Success': props<{ module: VodModule }>(),
    'Get VOD Module Failure': props<{ error: unknown }>(),
    'Leave Landing Page': emptyProps(),
    'Search Active': props<{ active: boolean }>(),
    'Play Video': props<{ video: Video }>(),

    'Get Video Playback Tokens': props<{ video: Video; moduleId: number }>(),
    'Get Video Playback Tokens Success': props<ActiveVideo>(),
    /** Either the request for the playback ids or the request for the tokens has failed. */
    'Get Video Playback Tokens Failure': props<{ error: unknown; moduleId: number }>(),
    'Leave Video Page': emptyProps(),

    'Like Video': props<{ videoId: number }>(),
    'Like Video Success': props<{ videoId: number }>(),
    'Like Video Failure': props<{ error: unknown }>(),
    'Unlike Video': props<{ videoId: number }>(),
    'Unlike Video Success': props<{ videoId: number }>(),
    'Unlike Video Failure': props<{ error: unknown }>(),
  },
});

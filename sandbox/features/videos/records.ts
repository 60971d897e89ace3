import type { Video } from '@features/media/video/data/video.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { pictures } from '../../platform/pictures';
import { RECORDINGS } from './recordings';

/** The length of the clip in `clip/`, which all recordings and streams play. */
const CLIP_SECONDS = 12;

export function newVideo(event: SandboxEvent, id: number, fields: Partial<Video>): Video {
  return {
    id,
    title: '',
    short_description: '',
    poster: null,
    thumbnail: pictures(event).scene(id + 20),
    duration: CLIP_SECONDS,
    view_count: 0,
    like_count: 0,
    liked: false,
    featured: false,
    ...fields,
  };
}

export const videosOf = eventState((event) => [
  newVideo(event, 1, {
    title: 'A first look at the summit',
    short_description: 'The harbour, the halls and the three days ahead.',
    view_count: 1284,
    like_count: 96,
    featured: true,
  }),
  ...RECORDINGS.map(({ id, title, short_description }) =>
    newVideo(event, id, { title, short_description, view_count: 140 + ((id * 173) % 900), like_count: (id * 29) % 80 }),
  ),
]);

/** "{video id} {person id}" for each like since the sandbox started. */
export const videoLikesOf = eventState(() => new Set<string>());

export function toVideoRecord(event: SandboxEvent, video: Video, person: { id: number } | undefined): Video {
  return { ...video, liked: videoLikesOf(event).has(`${video.id} ${person?.id}`) };
}

/** Incomplete uploads, by video id. A video has no playback id until its upload is complete. */
export const pendingUploadsOf = eventState(() => new Map<number, { receivedBytes: number }>());

import { StreamStatusEnum, type LiveStream } from '@features/media/live-stream/data/live-stream.model';
import { eventState, type SandboxEvent } from '../../platform/event';

const SEGMENT_SECONDS = 4;
const SEGMENTS_IN_PLAYLIST = 6;
const SEGMENTS_IN_CLIP = 3;

interface Broadcast {
  since: number;
  until?: number;
}

const broadcastsByStream = eventState(() => new Map<number, Broadcast[]>());

export const isOnAir = ({ status, complete }: LiveStream) => status === StreamStatusEnum.Active && !complete;

/**
 * Returns the stream's broadcasts, oldest first. If the stream has gone on or off air since the last call, this call
 * first begins or ends a broadcast.
 */
export function broadcastsOf(event: SandboxEvent, stream: LiveStream): Broadcast[] {
  const broadcasts = broadcastsByStream(event).get(stream.id) ?? [];
  broadcastsByStream(event).set(stream.id, broadcasts);
  const now = event.platform.now().toMillis();
  const current = broadcasts.find(({ until }) => until === undefined);
  // Let the broadcast begin a minute ago, so that its playlist is full immediately.
  if (isOnAir(stream) && !current) broadcasts.push({ since: now - 60_000 });
  if (!isOnAir(stream) && current) current.until = now;
  return broadcasts;
}

/** Converts a playlist of video segments to the playlist of their captions. */
export const toCaptionPlaylist = (playlist: string) =>
  playlist.replace(/^#EXT-X-MAP:.*\n/m, '').replaceAll(/^(clip-\d)\.mp4$/gm, '$1.vtt');

/**
 * Returns the playlist of the broadcast's latest segments, which repeat the clip. After the broadcast, the playlist is
 * closed.
 */
export function playlistOf({ since, until }: Broadcast, now: number): string {
  const end = Math.floor(((until ?? now) - since) / 1000 / SEGMENT_SECONDS);
  const first = end - SEGMENTS_IN_PLAYLIST;
  const segments = Array.from({ length: SEGMENTS_IN_PLAYLIST }, (_, index) => {
    const part = (first + index) % SEGMENTS_IN_CLIP;
    return [...(part === 0 ? ['#EXT-X-DISCONTINUITY'] : []), `#EXTINF:${SEGMENT_SECONDS},`, `clip-${part}.mp4`];
  });
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:7',
    `#EXT-X-TARGETDURATION:${SEGMENT_SECONDS}`,
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    `#EXT-X-DISCONTINUITY-SEQUENCE:${Math.ceil(first / SEGMENTS_IN_CLIP)}`,
    '#EXT-X-MAP:URI="clip-init.mp4"',
    ...segments.flat(),
    ...(until === undefined ? [] : ['#EXT-X-ENDLIST']),
  ].join('\n');
}

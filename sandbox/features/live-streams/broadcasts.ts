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
 * Updates and returns the stream's broadcasts, oldest first. Begins a broadcast if the stream has gone on air, and ends
 * the current broadcast if the stream has gone off air.
 */
export function broadcastsOf(event: SandboxEvent, stream: LiveStream): Broadcast[] {
  const broadcasts = broadcastsByStream(event).get(stream.id) ?? [];
  broadcastsByStream(event).set(stream.id, broadcasts);
  const now = event.platform.now().toMillis();
  const currentBroadcast = broadcasts.find(({ until }) => until === undefined);
  // Set the start to a minute ago, so that the playlist is full immediately.
  if (isOnAir(stream) && !currentBroadcast) broadcasts.push({ since: now - 60_000 });
  if (!isOnAir(stream) && currentBroadcast) currentBroadcast.until = now;
  return broadcasts;
}

/** Converts a playlist of video segments to the playlist of their captions. */
export const toCaptionPlaylist = (playlist: string) =>
  playlist.replace(/^#EXT-X-MAP:.*\n/m, '').replaceAll(/^(clip-\d)\.mp4$/gm, '$1.vtt');

/**
 * Returns a playlist of the broadcast's latest segments, which play the clip in a loop. Once the broadcast has ended,
 * the playlist has an end marker, which makes players stop.
 */
export function playlistOf({ since, until }: Broadcast, now: number): string {
  const end = Math.floor(((until ?? now) - since) / 1000 / SEGMENT_SECONDS);
  const firstSegment = end - SEGMENTS_IN_PLAYLIST;
  const segments = Array.from({ length: SEGMENTS_IN_PLAYLIST }, (_, index) => {
    const part = (firstSegment + index) % SEGMENTS_IN_CLIP;
    return [...(part === 0 ? ['#EXT-X-DISCONTINUITY'] : []), `#EXTINF:${SEGMENT_SECONDS},`, `clip-${part}.mp4`];
  });
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:7',
    `#EXT-X-TARGETDURATION:${SEGMENT_SECONDS}`,
    `#EXT-X-MEDIA-SEQUENCE:${firstSegment}`,
    `#EXT-X-DISCONTINUITY-SEQUENCE:${Math.ceil(firstSegment / SEGMENTS_IN_CLIP)}`,
    '#EXT-X-MAP:URI="clip-init.mp4"',
    ...segments.flat(),
    ...(until === undefined ? [] : ['#EXT-X-ENDLIST']),
  ].join('\n');
}

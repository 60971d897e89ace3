import type { PlaybackTokens } from '../../video/data/video.model';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

/** Until then, the video service refuses to play the stream. */
export function hasBegun({ status, complete }: LiveStream): boolean {
  return status !== StreamStatusEnum.Idle || complete;
}

export function isOnAir(stream: LiveStream): boolean {
  return hasBegun(stream) && !stream.complete;
}

export function goesLive(before: LiveStream | null | undefined, now: LiveStream): boolean {
  return before?.status === StreamStatusEnum.Idle && now.status === StreamStatusEnum.Active;
}

/**
 * They are asked for before the broadcast begins, as then a whole hall would want them. A replay may have another playback
 * id.
 */
export function needsPlaybackTokens(stream: LiveStream, held: PlaybackTokens | null | undefined): boolean {
  return !stream.stream_url && (!held || stream.complete);
}

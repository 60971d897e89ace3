import type { PlaybackTokens } from '../../video/data/video.model';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

/** Whether the stream has begun. Until then, the video service rejects requests for it. */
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
 * Returns `true` even before the broadcast begins. Otherwise, all attendees would request tokens simultaneously at its
 * start. A replay needs new tokens, because it may have another playback id.
 */
export function needsPlaybackTokens(stream: LiveStream, currentTokens: PlaybackTokens | null | undefined): boolean {
  return !stream.stream_url && (!currentTokens || stream.complete);
}

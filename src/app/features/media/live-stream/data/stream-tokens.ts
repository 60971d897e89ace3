import type { PlaybackTokens } from '../../video/data/video.model';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

/** Until then, the video service refuses to play the stream. */
export function hasBegun({ status, complete }: LiveStream): boolean {
  return status !== StreamStatusEnum.Idle || complete;
}

// New tokens start the player again, so whoever is watching keeps the ones they have.

export function goesLive(before: LiveStream | null | undefined, now: LiveStream): boolean {
  return before?.status === StreamStatusEnum.Idle && now.status === StreamStatusEnum.Active;
}

/** They are there before the broadcast begins, when a whole hall wants them. A replay may have another playback id. */
export function wantsTokens(stream: LiveStream, held: PlaybackTokens | undefined): boolean {
  return !stream.stream_url && (!held || stream.complete);
}

export function newestTokens(held: PlaybackTokens | undefined, arrived: PlaybackTokens): PlaybackTokens {
  return held?.playback_id === arrived.playback_id ? held : arrived;
}

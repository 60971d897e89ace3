import type { PlaybackTokens } from '../../video/data/video.model';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

/** Until then, the video service refuses to play the stream. */
export function hasBegun({ status, complete }: LiveStream): boolean {
  return status !== StreamStatusEnum.Idle || complete;
}

// New tokens start the player again, so whoever is watching keeps the ones they have.

/** Whether the broadcast begins. It gets new tokens, as nobody is watching yet and earlier ones may have expired. */
export function goesLive(before: LiveStream | null | undefined, now: LiveStream): boolean {
  return before?.status === StreamStatusEnum.Idle && now.status === StreamStatusEnum.Active;
}

/** A replay may have another playback id than the broadcast had. */
export function wantsTokens(stream: LiveStream, held: PlaybackTokens | undefined): boolean {
  return hasBegun(stream) && !stream.stream_url && (!held || stream.complete);
}

export function newestTokens(held: PlaybackTokens | undefined, arrived: PlaybackTokens): PlaybackTokens {
  return held?.playback_id === arrived.playback_id ? held : arrived;
}

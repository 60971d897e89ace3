import { environment } from '@environments/environment';
import type { PlaybackTokens } from '../../data/video.model';

/** A video to play: at `address`, or else at the video service, which needs `tokens`. Without either, there is none. */
export interface PlaybackSource {
  address?: string;
  tokens?: PlaybackTokens | null;
  /** It is a broadcast, and on the air. */
  isOnAir: boolean;
}

/** Each new object in `now` is loaded, even if its content is unchanged. */
export interface Playback {
  now: PlaybackSource;
  /** The source that the page has offered since, possibly an empty one. It plays after `now`. */
  next?: PlaybackSource;
  /** Its viewer has seen nothing yet, is watching, or has seen something to its end. That may also end unseen. */
  phase: 'awaited' | 'watched' | 'over';
}

export const idOf = ({ address, tokens }: PlaybackSource) => address ?? tokens?.playback_id;

/** For another source, or none. What the viewer is watching plays to its end, unless its broadcast has moved. */
export function sourceOffered(before: Playback | undefined, offer: PlaybackSource): Playback {
  if (!before) return { now: offer, phase: 'awaited' };
  const { next, now, phase } = before;
  // What there was is over once a broadcast begins or ends, even if its viewer has seen nothing of it.
  if (phase === 'awaited') return { now: offer, phase: idOf(now) && now.isOnAir !== offer.isOnAir ? 'over' : phase };
  // It may play before the server says that it is on the air.
  const isBroadcast = now.isOnAir || (next?.isOnAir && idOf(next) === idOf(now));
  const hasMoved = isBroadcast && offer.isOnAir && idOf(offer) !== idOf(now);
  return idOf(offer) && (hasMoved || phase === 'over') ? { now: offer, phase } : { ...before, next: offer };
}

export const playbackEnded = (before: Playback): Playback =>
  before.next && idOf(before.next) ? { now: before.next, phase: 'over' } : { ...before, phase: 'over' };

/** Call to reload, or to play the next source if there is one. */
export const sourceReloaded = (before: Playback, tokens = before.now.tokens): Playback =>
  before.next && idOf(before.next)
    ? { now: before.next, phase: before.phase }
    : { ...before, now: { ...before.now, tokens } };

/** `undefined`: the player itself requests the stream from the video service. */
export function urlOf({ address, tokens }: PlaybackSource): string | undefined {
  if (address || !tokens || !environment.videoStreamUrl) return address;
  const [id, token] = [tokens.playback_id, tokens.playback_token].map(encodeURIComponent);
  return `${environment.videoStreamUrl}${id}.m3u8?token=${token}`;
}

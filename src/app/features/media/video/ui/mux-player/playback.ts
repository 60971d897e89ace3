import { environment } from '@environments/environment';
import type { PlaybackTokens } from '../../data/video.model';

/**
 * A video to play, from `url` or else from the video service, which needs `tokens`. A source with neither `url` nor
 * `tokens` is empty.
 */
export interface PlaybackSource {
  url?: string;
  tokens?: PlaybackTokens | null;
  /** Whether the video is a broadcast that is currently live. */
  isOnAir: boolean;
}

/** What the player plays now and next. The player loads each new object in `now`, even if its content is unchanged. */
export interface Playback {
  now: PlaybackSource;
  /** The source to play after `now`: the last one that the page has offered since `now` was loaded. It may be empty. */
  next?: PlaybackSource;
  /** `awaited`: the viewer hasn't watched anything yet. `over`: the last video has ended, even if unwatched. */
  phase: 'awaited' | 'watched' | 'over';
}

export const idOf = ({ url, tokens }: PlaybackSource) => url ?? tokens?.playback_id;

/**
 * Returns the state after the page has offered another source, or an empty one. A video that the viewer has started
 * plays to its end, unless it is a broadcast that has moved to another URL or playback id.
 */
export function withOfferedSource(before: Playback | undefined, offer: PlaybackSource): Playback {
  if (!before) return { now: offer, phase: 'awaited' };
  const { next, now, phase } = before;
  // If a broadcast begins or ends before the viewer has watched anything, the phase is `over`, because the previous
  // video has ended.
  if (phase === 'awaited') return { now: offer, phase: idOf(now) && now.isOnAir !== offer.isOnAir ? 'over' : phase };
  // Also checks `next`, because a broadcast may play before the server says that it is live.
  const isBroadcast = now.isOnAir || (next?.isOnAir && idOf(next) === idOf(now));
  const hasMoved = isBroadcast && offer.isOnAir && idOf(offer) !== idOf(now);
  return idOf(offer) && (hasMoved || phase === 'over') ? { now: offer, phase } : { ...before, next: offer };
}

export const withPlaybackEnded = (before: Playback): Playback =>
  before.next && idOf(before.next) ? { now: before.next, phase: 'over' } : { ...before, phase: 'over' };

/** Call to reload the current source or, if there is a next source, to play that. */
export const withReloadedSource = (before: Playback, tokens = before.now.tokens): Playback =>
  before.next && idOf(before.next)
    ? { now: before.next, phase: before.phase }
    : { ...before, now: { ...before.now, tokens } };

/** Returns `undefined` if the player itself requests the stream from the video service. */
export function urlOf({ url, tokens }: PlaybackSource): string | undefined {
  if (url || !tokens || !environment.videoStreamUrl) return url;
  const [id, token] = [tokens.playback_id, tokens.playback_token].map(encodeURIComponent);
  return `${environment.videoStreamUrl}${id}.m3u8?token=${token}`;
}

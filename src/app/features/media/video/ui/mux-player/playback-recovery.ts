import { exhaustMap, filter, interval, switchMap, tap, type Observable } from 'rxjs';
import type { PlaybackTokens } from '../../data/video.model';

/** An error of the player. After an error, the player has either given up or is retrying automatically. */
interface PlaybackError {
  fatal?: boolean;
  muxCode?: number;
  /** Set if the player no longer retries automatically. */
  reload?: boolean;
  data?: { details?: string };
}

export type PlayerMedia = Omit<HTMLVideoElement, 'error'> & {
  readonly error: PlaybackError | null;
  /** The player's own loader. Not set with native playback, where the browser loads the stream. */
  readonly _hls?: {
    subtitleTrack: number;
    config: object;
    latestLevelDetails?: { edge: number; fragmentStart: number } | null;
  };
  readonly nativeEl: HTMLVideoElement;
  /** Stops the video. The element itself calls this when it is removed from the document. */
  unload(): void;
};

/** The viewer's settings, which a reload would reset. */
interface ViewerSettings {
  muted: boolean;
  paused: boolean;
  playbackRate: number;
  /** The position in a recording. Unset for a broadcast, which resumes at the live edge. */
  currentTime?: number;
}

interface RecoveryOptions {
  /** The label of the captions that the viewer selected last, in this video or another. */
  captions: { name?: string };
  /**
   * Emits when the next attempt is due: `true` if the user has requested it, `false` for an automatic retry. `failures`
   * counts consecutive failures.
   */
  nextAttempt: (failures: number) => Observable<boolean>;
  /** Emits new tokens for the next attempt, or `undefined` to keep the current ones. */
  renewTokens: (failures: number, isUserRetry: boolean) => Observable<PlaybackTokens | undefined>;
  reload: (tokens?: PlaybackTokens) => void;
  end: () => void;
  /** Whether the server says that a broadcast is over. */
  isOver: () => boolean;
  /** Whether the source that is loading is a broadcast that is currently live. */
  isOnAir: () => boolean;
  /** Whether the source that is loading starts automatically, even after the previous source has ended. */
  startsAutomatically: () => boolean;
}

const RETRIES = {
  retryDelayMs: 1000,
  maxRetryDelayMs: 8000,
  shouldRetry: ({ maxNumRetry }: { maxNumRetry: number }, attempts: number) => attempts < maxNumRetry,
};

/**
 * The default load policies of hls.js, the player's loader, except for `errorRetry`: 4xx responses to playlists and
 * fragments are retried like other failures, while the buffered video plays.
 */
export const LOADER_SETTINGS = {
  manifestLoadPolicy: {
    default: {
      maxTimeToFirstByteMs: Infinity,
      maxLoadTimeMs: 20_000,
      timeoutRetry: { maxNumRetry: 2, retryDelayMs: 0, maxRetryDelayMs: 0 },
      // Exponential backoff with delays of up to a minute, for an overloaded server. By default, the player would retry
      // twice every 30 seconds.
      errorRetry: {
        maxNumRetry: Infinity,
        retryDelayMs: 1000,
        maxRetryDelayMs: 60_000,
        shouldRetry: (_: object, _attempts: number, _isTimeout: boolean, response?: { code: number }) =>
          !!response && response.code >= 500,
      },
    },
  },
  playlistLoadPolicy: {
    default: {
      maxTimeToFirstByteMs: 10_000,
      maxLoadTimeMs: 20_000,
      timeoutRetry: { maxNumRetry: 2, retryDelayMs: 0, maxRetryDelayMs: 0 },
      errorRetry: { ...RETRIES, maxNumRetry: 2 },
    },
  },
  fragLoadPolicy: {
    default: {
      maxTimeToFirstByteMs: 10_000,
      maxLoadTimeMs: 120_000,
      timeoutRetry: { maxNumRetry: 4, retryDelayMs: 0, maxRetryDelayMs: 0 },
      errorRetry: { ...RETRIES, maxNumRetry: 6 },
    },
  },
};

/**
 * The longest pause after which a broadcast continues without a gap. After a longer pause, it resumes at the live edge,
 * so a larger buffer would be useless.
 */
const LONGEST_PAUSE_S = 125;
const BROADCAST_BUFFER = { maxBufferLength: LONGEST_PAUSE_S, maxMaxBufferLength: LONGEST_PAUSE_S };

/** The player's error code for a stream that isn't currently live. */
const NOT_ON_AIR = 2412000;

/**
 * If no new data arrives for this long, playback counts as stuck, because native playback may never report a failed
 * request.
 */
const STALLED_MS = 15_000;

/** After this time without a failure, the count of consecutive failures restarts. */
const FAILURE_RESET_MS = 20_000;

/**
 * Reloads a video that won't continue automatically, and restores the viewer's settings after each load. The player
 * itself gives up after a single 4xx response and, with native playback as on an iPhone, after any lost connection.
 */
export class PlaybackRecovery {
  /** The viewer's settings when the video last played. */
  private viewerSettings?: ViewerSettings;
  /**
   * Whether data has loaded since the last `loadstart`. Before that, `trackState` stores no settings, because the
   * browser may show captions that the viewer hasn't selected.
   */
  private hasData = false;
  /** The label of the visible captions. */
  private captionsLabel?: string;
  private isBroadcast = false;
  /**
   * The last time that the video played, or that the viewer seeked. `NaN` until data has loaded, `-Infinity` after the
   * video's end.
   */
  private lastWatchedAt = NaN;
  /** `end`: in seconds. `grewAt`: the last time that the buffer grew, or that playback needed no more data. */
  private buffer = { end: 0, grewAt: 0 };
  private failures = 0;
  private failedAt = 0;

  /** Subscribe to this to start the recovery. */
  readonly recovery$: Observable<unknown>;

  constructor(
    private readonly player: EventTarget & { readonly media: PlayerMedia | null | undefined },
    private readonly options: RecoveryOptions,
  ) {
    this.on('loadstart', (media) => this.onLoadStart(media));
    this.on('loadeddata', (media) => this.onLoadedData(media));
    this.on('play', (media) => this.trackState(media, { isTap: true }));
    this.on('pause', (media) => this.trackState(media));
    this.on('ended', () => (this.lastWatchedAt = -Infinity));
    // Detects that the viewer seeks back in an ended broadcast. Replaying from the end also seeks, but then the video
    // isn't paused.
    this.on('seeking', (media) => media.paused && (this.lastWatchedAt = Date.now()));

    this.recovery$ = interval(1000).pipe(
      tap(() => player.media && this.trackState(player.media)),
      filter(() => this.isStuck()),
      exhaustMap(() =>
        options
          .nextAttempt(this.countFailure())
          .pipe(switchMap((isUserRetry) => options.renewTokens(this.failures, isUserRetry))),
      ),
      // Skips the reload if the player has continued automatically in the meantime.
      filter(() => this.isStuck()),
      tap((tokens) => this.recover(tokens)),
    );
  }

  private on(type: string, handle: (media: PlayerMedia) => void): void {
    this.player.addEventListener(type, () => {
      if (this.player.media) handle(this.player.media);
    });
  }

  private trackState(media: PlayerMedia, { isTap = false } = {}): void {
    const { buffered, currentTime, duration, ended, muted, paused, playbackRate, readyState } = media;
    const now = Date.now();
    const end = buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
    if (end !== this.buffer.end || paused || readyState >= media.HAVE_FUTURE_DATA) this.buffer = { end, grewAt: now };
    // After an error of the native element, doesn't store a pause, because the player has paused the video, not the
    // viewer. After other failures, the buffered part still plays, and the viewer can pause it.
    if (this.hasData && readyState >= media.HAVE_CURRENT_DATA && !media.nativeEl.error) {
      const captionTracks = captionsOf(media);
      const captions = captionTracks.find(({ mode }) => mode === 'showing')?.label;
      // Stores only a change. Otherwise, another player on the page would overwrite the viewer's selection.
      if (captionTracks.length > 0 && captions !== this.captionsLabel)
        this.options.captions.name = this.captionsLabel = captions;
      const isFilm = Number.isFinite(duration) && !this.isBroadcast && !ended;
      if (now - this.failedAt > FAILURE_RESET_MS) this.failures = 0;
      this.viewerSettings = { muted, paused, playbackRate, ...(isFilm && { currentTime }) };
    } else if (this.viewerSettings && !paused) this.viewerSettings.paused = false;

    if (paused) return;
    const hasFallenBehind =
      this.isBroadcast && (now - this.lastWatchedAt > LONGEST_PAUSE_S * 1000 || (isTap && hasGap(media)));
    this.lastWatchedAt = now;
    if (!hasFallenBehind) return;
    // The viewer has tapped "Play", so the reloaded source must play, even if it is now the replay. If `isBroadcast`
    // stayed `true`, `onLoadedData` would pause the replay.
    if (isTap) this.isBroadcast = false;
    this.options.reload();
  }

  /** Whether the video won't continue automatically, and the buffered part has been played. */
  private isStuck(): boolean {
    const { media } = this.player;
    if (!media || (!media.paused && media.readyState >= media.HAVE_FUTURE_DATA)) return false;
    const { _hls, currentTime, error, readyState } = media;
    // While the video is paused, the player doesn't reconnect automatically, even if the error isn't fatal.
    if (error && (error.fatal || media.paused)) return !retriesAutomatically(error) || this.options.isOver();
    // The player's own loader continues after a break in the broadcast. But if the broadcast has ended or the encoder
    // has restarted, the loader waits forever.
    const hasRestarted = (_hls?.latestLevelDetails?.edge ?? Infinity) + 1 < currentTime;
    const cannotContinue = !_hls || hasRestarted || this.isOver(media);
    return cannotContinue && readyState > media.HAVE_NOTHING && Date.now() - this.buffer.grewAt > STALLED_MS;
  }

  private isOver({ duration }: PlayerMedia): boolean {
    return (this.isBroadcast && Number.isFinite(duration)) || this.options.isOver();
  }

  private recover(tokens: PlaybackTokens | undefined): void {
    const { media } = this.player;
    // Reloads the video unless it is over. If the viewer has paused the video, reloads it even if it is over, and it
    // stays paused.
    if (!media || this.viewerSettings?.paused || !this.isOver(media)) {
      this.options.reload(tokens);
      return;
    }
    // After a broadcast, the next source waits for a tap. But if the viewer has just tapped "Play", `isBroadcast` is
    // `false`, and the next source starts.
    if (this.isBroadcast && this.viewerSettings) this.viewerSettings.paused = true;
    if (this.isBroadcast) media.pause();
    this.lastWatchedAt = -Infinity;
    this.options.end();
  }

  private countFailure(): number {
    this.failedAt = Date.now();
    return ++this.failures;
  }

  private onLoadStart(media: PlayerMedia): void {
    this.viewerSettings ??= { muted: media.muted, paused: !media.autoplay, playbackRate: media.playbackRate };
    this.hasData = false;
    this.lastWatchedAt = NaN;
    // With `autoplay`, the player would start a paused video, and mute a video that fails to load.
    media.autoplay = false;
    const { muted, paused, playbackRate, currentTime } = this.viewerSettings;
    media.muted = muted;
    // Restores the speed and the position, except for a broadcast, which starts at the live edge at normal speed.
    if (!this.options.isOnAir())
      Object.assign(media, { playbackRate }, currentTime === undefined ? {} : { currentTime });
    if (!paused || this.options.startsAutomatically()) void play(media);
  }

  private onLoadedData(media: PlayerMedia): void {
    this.hasData = true;
    this.captionsLabel = showCaptions(media, this.captionsLabel ?? this.options.captions.name);
    // The broadcast has ended, and this is its replay. The replay waits for a tap, because the viewer may have left.
    if (this.isBroadcast && media.duration !== Infinity) media.pause();
    // If the viewer taps a failed video just as it reloads, the tap pauses the reloaded video. This starts it again.
    else if (this.failures > 0 && media.paused && !this.viewerSettings?.paused) void play(media);
    this.isBroadcast = media.duration === Infinity;
    this.lastWatchedAt ||= Date.now();
    if (this.isBroadcast && media._hls) Object.assign(media._hls.config, BROADCAST_BUFFER);
  }
}

/** Whether the server no longer offers the part of the broadcast that follows the buffer. */
export function hasGap({ buffered, currentTime, _hls }: PlayerMedia): boolean {
  const ends = Array.from({ length: buffered.length }, (_, index) => buffered.end(index));
  const end = ends.find((to) => to >= currentTime);
  return end !== undefined && end + 1 < (_hls?.latestLevelDetails?.fragmentStart ?? 0);
}

const retriesAutomatically = ({ muxCode, data, reload }: PlaybackError) =>
  muxCode === NOT_ON_AIR && data?.details === 'manifestLoadError' && !reload;

const captionsOf = ({ textTracks }: PlayerMedia) =>
  [...textTracks].filter(({ kind }) => kind === 'subtitles' || kind === 'captions');

/**
 * Shows the captions with the preferred label, or else the first ones, and returns their label. Without a preference,
 * hides all captions, because browsers show the playlist's default ones, whatever the player's settings.
 */
function showCaptions(media: PlayerMedia, preferredLabel: string | undefined): string | undefined {
  const captionTracks = captionsOf(media);
  const selectedTrack = preferredLabel
    ? (captionTracks.find(({ label }) => label === preferredLabel) ?? captionTracks[0])
    : undefined;
  for (const track of captionTracks) track.mode = track === selectedTrack ? 'showing' : 'disabled';
  // Stops the loader from fetching hidden captions. If a request for them were rejected, the loader would stop the
  // video.
  if (!selectedTrack && media._hls) media._hls.subtitleTrack = -1;
  return selectedTrack?.label;
}

async function play(media: PlayerMedia): Promise<void> {
  const { muted } = media;
  try {
    await media.play();
  } catch (error) {
    // After a `NotAllowedError`, the browser may still allow a muted start. An `error` event reports all other errors.
    if (!(error instanceof DOMException && error.name === 'NotAllowedError')) return;
    media.muted = true;
    await media.play().catch(() => (media.muted = muted));
  }
}

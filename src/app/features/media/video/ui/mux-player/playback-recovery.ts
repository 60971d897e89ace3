import { exhaustMap, filter, interval, switchMap, tap, type Observable } from 'rxjs';
import type { PlaybackTokens } from '../../data/video.model';

/** The player's error, after which it has either given up or retries automatically. */
interface PlaybackError {
  fatal?: boolean;
  muxCode?: number;
  /** Set once the player no longer retries automatically. */
  reload?: boolean;
  data?: { details?: string };
}

/** The player's media element. */
export type PlayerMedia = Omit<HTMLVideoElement, 'error'> & {
  readonly error: PlaybackError | null;
  /** The player's own loader, unless the browser plays by itself. */
  readonly _hls?: {
    subtitleTrack: number;
    config: object;
    latestLevelDetails?: { edge: number; fragmentStart: number } | null;
  };
  readonly nativeEl: HTMLVideoElement;
  /** The element's own teardown, which it runs when it leaves the document. */
  unload(): void;
};

/** The viewer's settings, which a reload would reset. */
interface ViewersChoice {
  muted: boolean;
  paused: boolean;
  playbackRate: number;
  /** The position in a recording. A broadcast continues live. */
  currentTime?: number;
}

interface RecoveryOptions {
  /** What the viewer has chosen, in this video or another. */
  captions: { name?: string };
  /** Emits when to retry after that many consecutive failures: `true` if the user has requested it. */
  nextAttempt: (failures: number) => Observable<boolean>;
  /** Emits new tokens for the next attempt, or `undefined` to keep the current ones. */
  renew: (failures: number, isUserRetry: boolean) => Observable<PlaybackTokens | undefined>;
  reload: (tokens?: PlaybackTokens) => void;
  end: () => void;
  /** Whether the server says that a broadcast is over. */
  isOver: () => boolean;
  /** Whether what is being loaded is a broadcast on the air. */
  isOnAir: () => boolean;
  /** Whether that starts even if its viewer has seen something else to its end. */
  startsByItself: () => boolean;
}

const RETRIES = {
  retryDelayMs: 1000,
  maxRetryDelayMs: 8000,
  shouldRetry: ({ maxNumRetry }: { maxNumRetry: number }, attempts: number) => attempts < maxNumRetry,
};

/**
 * The loader's default values, except that 4xx responses to playlists and fragments are retried like other failures,
 * while the buffered video plays.
 */
export const LOADER_SETTINGS = {
  manifestLoadPolicy: {
    default: {
      maxTimeToFirstByteMs: Infinity,
      maxLoadTimeMs: 20_000,
      timeoutRetry: { maxNumRetry: 2, retryDelayMs: 0, maxRetryDelayMs: 0 },
      // Exponential backoff for an overloaded server. The player itself would retry twice every 30 seconds.
      errorRetry: {
        maxNumRetry: Infinity,
        retryDelayMs: 1000,
        maxRetryDelayMs: 60_000,
        shouldRetry: (_: object, _tries: number, _isTimeout: boolean, answer?: { code: number }) =>
          !!answer && answer.code >= 500,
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

/** A broadcast can be paused for two minutes without a gap. After that, it continues live, so no more is buffered. */
const LONGEST_PAUSE_S = 125;
const BROADCAST_RESERVE = { maxBufferLength: LONGEST_PAUSE_S, maxMaxBufferLength: LONGEST_PAUSE_S };

/** The player's error code for a stream that is not on the air. */
const NOT_ON_AIR = 2412000;

/** Playback without new data for this time counts as stuck. Native playback may never report a failed request. */
const STALLED_MS = 15_000;

/** After this time, a new failure no longer counts as consecutive. */
const STEADY_MS = 20_000;

/**
 * Reloads a video that won't continue automatically, and restores the viewer's settings after each load. The player
 * itself gives up after a single 4xx response and, with native playback as on an iPhone, after any lost connection.
 */
export class PlaybackRecovery {
  /** The viewer's settings when the video last played. */
  private choice?: ViewersChoice;
  /** Whether data has loaded since the last `loadstart`. Until then, the browser may show captions by default. */
  private hasPicture = false;
  /** The label of the visible captions. */
  private captions?: string;
  private isBroadcast = false;
  /** When its viewer last wanted it to play, if that is known: never, once it has ended. */
  private wantedAt = NaN;
  /** The end of the buffer, and when it last grew or needed no more data. */
  private fetched = { to: 0, at: 0 };
  private failures = 0;
  private failedAt = 0;

  /** Subscribe to it to keep the player running. */
  readonly recovery$: Observable<unknown>;

  constructor(
    private readonly player: EventTarget & { readonly media: PlayerMedia | null | undefined },
    private readonly options: RecoveryOptions,
  ) {
    this.on('loadstart', (media) => this.onLoadStart(media));
    this.on('loadeddata', (media) => this.onPicture(media));
    this.on('play', (media) => this.trackState(media, { isTap: true }));
    this.on('pause', (media) => this.trackState(media));
    this.on('ended', () => (this.wantedAt = -Infinity));
    // Its viewer goes back in the recording. Playing on from the end also goes back, but then it is no longer paused.
    this.on('seeking', (media) => media.paused && (this.wantedAt = Date.now()));

    this.recovery$ = interval(1000).pipe(
      tap(() => player.media && this.trackState(player.media)),
      filter(() => this.isStuck()),
      exhaustMap(() =>
        options
          .nextAttempt(this.countFailure())
          .pipe(switchMap((isUserRetry) => options.renew(this.failures, isUserRetry))),
      ),
      // The player may have continued automatically.
      filter(() => this.isStuck()),
      tap((tokens) => this.recover(tokens)),
    );
  }

  private on(type: string, act: (media: PlayerMedia) => void): void {
    this.player.addEventListener(type, () => {
      if (this.player.media) act(this.player.media);
    });
  }

  private trackState(media: PlayerMedia, { isTap = false } = {}): void {
    const { buffered, currentTime, duration, ended, muted, paused, playbackRate, readyState } = media;
    const now = Date.now();
    const to = buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
    if (to !== this.fetched.to || paused || readyState >= media.HAVE_FUTURE_DATA) this.fetched = { to, at: now };
    // What was fetched before a failure may still play, and be paused. But the player itself pauses what the browser
    // can't.
    if (this.hasPicture && readyState >= media.HAVE_CURRENT_DATA && !media.nativeEl.error) {
      const offered = captionsOf(media);
      const captions = offered.find(({ mode }) => mode === 'showing')?.label;
      // Only a change is the viewer's choice: there may be other players on the page.
      if (offered.length > 0 && captions !== this.captions) this.options.captions.name = this.captions = captions;
      const isFilm = Number.isFinite(duration) && !this.isBroadcast && !ended;
      if (now - this.failedAt > STEADY_MS) this.failures = 0;
      this.choice = { muted, paused, playbackRate, ...(isFilm && { currentTime }) };
    } else if (this.choice && !paused) this.choice.paused = false;

    if (paused) return;
    const isLate = this.isBroadcast && (now - this.wantedAt > LONGEST_PAUSE_S * 1000 || (isTap && hasGap(media)));
    this.wantedAt = now;
    if (!isLate) return;
    // A tap is for whatever there is by now, the replay included.
    if (isTap) this.isBroadcast = false;
    this.options.reload();
  }

  /** Whether nothing more comes by itself. What was fetched before a failure is still heard. */
  private isStuck(): boolean {
    const { media } = this.player;
    if (!media || (!media.paused && media.readyState >= media.HAVE_FUTURE_DATA)) return false;
    const { _hls, currentTime, error, readyState } = media;
    // Once it is paused, the player no longer tries to reconnect.
    if (error && (error.fatal || media.paused)) return !retriesAutomatically(error) || this.options.isOver();
    // The player's own loader goes on after an encoder's break, but waits for ever for one that has ended, or begun
    // anew.
    const isBehind = (_hls?.latestLevelDetails?.edge ?? Infinity) + 1 < currentTime;
    const isLeftAlone = !_hls || isBehind || this.isOver(media);
    return isLeftAlone && readyState > media.HAVE_NOTHING && Date.now() - this.fetched.at > STALLED_MS;
  }

  private isOver({ duration }: PlayerMedia): boolean {
    return (this.isBroadcast && Number.isFinite(duration)) || this.options.isOver();
  }

  private recover(tokens: PlaybackTokens | undefined): void {
    const { media } = this.player;
    // Whoever has paused it has not seen it to its end. What comes in its place must not start aloud.
    if (!media || this.choice?.paused || !this.isOver(media)) {
      this.options.reload(tokens);
      return;
    }
    // Whoever has tapped meanwhile wants what comes in its place.
    if (this.isBroadcast && this.choice) this.choice.paused = true;
    if (this.isBroadcast) media.pause();
    this.wantedAt = -Infinity;
    this.options.end();
  }

  private countFailure(): number {
    this.failedAt = Date.now();
    return ++this.failures;
  }

  private onLoadStart(media: PlayerMedia): void {
    this.choice ??= { muted: media.muted, paused: !media.autoplay, playbackRate: media.playbackRate };
    this.hasPicture = false;
    this.wantedAt = NaN;
    // The player would start what is paused, and mute what fails to load.
    media.autoplay = false;
    const { muted, paused, playbackRate, currentTime } = this.choice;
    media.muted = muted;
    // A broadcast has a place and a speed of its own.
    if (!this.options.isOnAir())
      Object.assign(media, { playbackRate }, currentTime === undefined ? {} : { currentTime });
    if (!paused || this.options.startsByItself()) void play(media);
  }

  private onPicture(media: PlayerMedia): void {
    this.hasPicture = true;
    this.captions = showCaptions(media, this.captions ?? this.options.captions.name);
    // The broadcast has ended meanwhile. Its replay waits for a tap, or it could speak to an empty room.
    if (this.isBroadcast && media.duration !== Infinity) media.pause();
    // A tap on what had failed may have come too late, and paused what was being loaded.
    else if (this.failures > 0 && media.paused && !this.choice?.paused) void play(media);
    this.isBroadcast = media.duration === Infinity;
    this.wantedAt ||= Date.now();
    if (this.isBroadcast && media._hls) Object.assign(media._hls.config, BROADCAST_RESERVE);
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
 * Shows those of that name or, if a video has only others, its first, and returns their name. Browsers show those that
 * the playlist marks as the default, whatever the player is told.
 */
function showCaptions(media: PlayerMedia, preferredLabel: string | undefined): string | undefined {
  const offered = captionsOf(media);
  const chosen = preferredLabel ? (offered.find(({ label }) => label === preferredLabel) ?? offered[0]) : undefined;
  for (const track of offered) track.mode = track === chosen ? 'showing' : 'disabled';
  // The player's loader would go on fetching hidden ones, and give up the video if these are refused.
  if (!chosen && media._hls) media._hls.subtitleTrack = -1;
  return chosen?.label;
}

async function play(media: PlayerMedia): Promise<void> {
  const { muted } = media;
  try {
    await media.play();
  } catch (error) {
    // A failure has an event of its own.
    if (!(error instanceof DOMException && error.name === 'NotAllowedError')) return;
    media.muted = true;
    await media.play().catch(() => (media.muted = muted));
  }
}

import {
  exhaustMap,
  filter,
  fromEvent,
  interval,
  map,
  merge,
  pairwise,
  startWith,
  Subject,
  switchMap,
  takeUntil,
  takeWhile,
  tap,
  type Observable,
} from 'rxjs';

/** The part of the player's media element that a new start needs. */
export interface RecoverableMedia {
  autoplay: boolean;
  currentTime: number;
  muted: boolean;
  playbackRate: number;
  /** The player's own loader, unless the browser plays by itself. */
  readonly _hls?: { subtitleTrack: number; config: { maxMaxBufferLength: number } };
  readonly buffered: TimeRanges;
  readonly duration: number;
  readonly nativeEl: { readonly error: unknown };
  readonly paused: boolean;
  readonly readyState: number;
  readonly textTracks: Iterable<Pick<TextTrack, 'kind' | 'label' | 'mode'>>;
  load(): void;
  pause(): void;
  play(): Promise<unknown>;
}

interface RecoverablePlayer extends EventTarget {
  readonly media: RecoverableMedia | null | undefined;
}

/** What the player says of an error. One of the browser's own comes without it first, and with it a moment later. */
interface PlaybackError {
  fatal: boolean;
  muxCode?: number;
  /** Set once the player asks no more by itself. */
  reload?: boolean;
  data?: { details?: string };
}

/** What loading again would undo. */
interface ViewersChoice {
  muted: boolean;
  paused: boolean;
  playbackRate: number;
  /** The name of those that show. */
  captions?: string;
  /** The place in a film. A broadcast goes on where it is by then. */
  currentTime?: number;
}

interface RecoveryOptions {
  /** Emits when it is time for another try, after so many failures in a row. */
  nextTry: (failures: number) => Observable<unknown>;
  /** Emits whether the player has got another address, which it then loads by itself. */
  renewAddress: (failures: number) => Observable<boolean>;
}

const RETRIES = {
  retryDelayMs: 1000,
  maxRetryDelayMs: 8000,
  shouldRetry: ({ maxNumRetry }: { maxNumRetry: number }, tries: number) => tries < maxNumRetry,
};

/**
 * The loader's own values, but that a refusal counts like any failure: it is asked for again while the picture goes on.
 */
export const LOADER_SETTINGS = {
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

/** A paused broadcast would be fetched on and on, and then go on minutes late. A film's larger reserve is for bad wifi. */
const BROADCAST_RESERVE_S = 30;

/** As the player numbers the refusal of a stream that is not on air. */
const NOT_ON_AIR = 2412000;

/** How long a browser that plays by itself may get nothing. It may never say that it is refused. */
const STALLED_MS = 15_000;

/** After so long, a failure has nothing to do with the one before. */
const STEADY_MS = 20_000;

/**
 * Loads again what the player has given up for good. It does so after a single refusal and, where the browser plays by
 * itself as on an iPhone, after any lost connection.
 */
export class PlaybackRecovery {
  private readonly failed = new Subject<void>();
  private readonly resumed = new Subject<void>();
  private failures = 0;
  /** Since when there has been a picture. */
  private steadySince = 0;
  /** Since a failure, and until there is a picture again. */
  private kept?: ViewersChoice;
  /** The player no longer starts a video by itself: it would start a paused one, and mute one that fails to load. */
  private startsVideos = false;
  private isBroadcast = false;
  /** The broadcast has ended, and its viewer has not gone back in the recording. */
  private isOver = false;

  /** Loads again for as long as it is subscribed to. */
  readonly tries$: Observable<unknown>;

  constructor(
    private readonly player: RecoverablePlayer,
    { nextTry, renewAddress }: RecoveryOptions,
  ) {
    this.tries$ = merge(this.failed, this.stalls()).pipe(
      exhaustMap(() =>
        nextTry(this.countFailure()).pipe(
          switchMap(() => renewAddress(this.failures)),
          tap((loadsByItself) => {
            const { media } = this.player;
            if (media) this.keep(media);
            if (!loadsByItself) media?.load();
          }),
          // It may play again before, as the host has given it another address.
          takeUntil(this.resumed),
        ),
      ),
    );

    this.on('error', (media, event) => this.onError(media, (event as CustomEvent<PlaybackError | null>).detail));
    this.on('loadstart', (media) => this.takeUp(media));
    this.on('loadeddata', (media) => {
      showCaptions(media, this.kept?.captions);
      // The broadcast has ended meanwhile. Its replay waits for a tap, or it could speak to an empty room.
      if (this.isBroadcast && media.duration !== Infinity) media.pause();
      this.goOn();
      this.isBroadcast = media.duration === Infinity;
      if (this.isBroadcast && media._hls) media._hls.config.maxMaxBufferLength = BROADCAST_RESERVE_S;
      this.isOver = false;
    });
    // The browser has gone on by itself after a stall.
    this.on('playing', (media) => {
      if (this.kept && !media._hls && !media.nativeEl.error) this.goOn();
    });
    this.on('ended', () => {
      this.isOver = this.isBroadcast;
      this.startsVideos = false;
    });
    // Playing on from the end also goes back, but then the video is no longer paused.
    this.on('seeking', (media) => (this.isOver &&= !media.paused));
    this.on('play', (media) => this.onPlay(media));
  }

  private stalls(): Observable<unknown> {
    return fromEvent(this.player, 'waiting').pipe(
      map(() => this.player.media),
      filter((media): media is RecoverableMedia => !!media && !media._hls),
      switchMap((media) =>
        interval(STALLED_MS).pipe(
          takeWhile(() => isWaiting(media)),
          map(() => loadedTo(media)),
          startWith(loadedTo(media)),
          pairwise(),
          filter(([before, now]) => before === now),
          tap(() => this.keep(media)),
        ),
      ),
    );
  }

  private on(type: string, act: (media: RecoverableMedia, event: Event) => void): void {
    this.player.addEventListener(type, (event) => {
      if (this.player.media) act(this.player.media, event);
    });
  }

  private onError(media: RecoverableMedia, error: PlaybackError | null): void {
    if (error ? !error.fatal : !media.nativeEl.error) return;
    // The browser's own error comes first. What the player says of it comes only after it has paused and muted the video.
    this.keep(media);
    if (!error) return;
    const asksByItself = error.muxCode === NOT_ON_AIR && error.data?.details === 'manifestLoadError' && !error.reload;
    if (!asksByItself) this.failed.next();
  }

  private countFailure(): number {
    if (this.steadySince && Date.now() - this.steadySince > STEADY_MS) this.failures = 0;
    this.steadySince = 0;
    return ++this.failures;
  }

  private goOn(): void {
    this.kept = undefined;
    this.steadySince = Date.now();
    this.resumed.next();
  }

  private onPlay(media: RecoverableMedia): void {
    if (this.kept) this.kept.paused = false;
    if (!this.isOver) return;
    // What the player holds is only the end of the broadcast. By now its address leads to the next one, or to the replay.
    this.isOver = false;
    this.isBroadcast = false;
    this.keep(media);
    media.load();
  }

  private keep(media: RecoverableMedia): void {
    // What has been fetched before the failure may still play, and its viewer may pause it or go elsewhere in it.
    const hasPicture = media.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && !media.nativeEl.error;
    if (this.kept && !hasPicture) return;
    const { currentTime, duration, muted, paused, playbackRate } = media;
    const isFilm = Number.isFinite(duration) && !this.isBroadcast;
    const captions = captionsOf(media).find(({ mode }) => mode === 'showing')?.label;
    // One that fails before its first picture has not been paused, but only not started yet.
    const isStarting = !this.steadySince && media.autoplay;
    this.kept = { muted, paused: paused && !isStarting, playbackRate, captions, ...(isFilm && { currentTime }) };
    this.startsVideos ||= media.autoplay;
    media.autoplay = false;
  }

  private takeUp(media: RecoverableMedia): void {
    if (this.kept) {
      const { muted, playbackRate, currentTime } = this.kept;
      Object.assign(media, { muted, playbackRate }, currentTime === undefined ? {} : { currentTime });
    }
    if (this.kept ? !this.kept.paused : this.startsVideos) void play(media);
  }
}

const isWaiting = ({ paused, readyState }: RecoverableMedia) =>
  !paused && readyState > HTMLMediaElement.HAVE_NOTHING && readyState < HTMLMediaElement.HAVE_FUTURE_DATA;

const loadedTo = ({ buffered }: RecoverableMedia) => (buffered.length > 0 ? buffered.end(buffered.length - 1) : 0);

const captionsOf = ({ textTracks }: RecoverableMedia) =>
  [...textTracks].filter(({ kind }) => kind === 'subtitles' || kind === 'captions');

/** Browsers show those that the playlist marks as the default, whatever the player is told. */
function showCaptions(media: RecoverableMedia, wanted: string | undefined): void {
  for (const track of captionsOf(media)) track.mode = track.label === wanted ? 'showing' : 'disabled';
  // The player's loader would go on fetching hidden ones, and give up the video if these are refused.
  if (!wanted && media._hls) media._hls.subtitleTrack = -1;
}

async function play(media: RecoverableMedia): Promise<void> {
  try {
    await media.play();
  } catch (error) {
    // A failure has an event of its own.
    if (!(error instanceof DOMException && error.name === 'NotAllowedError')) return;
    media.muted = true;
    await media.play().catch(console.warn);
  }
}

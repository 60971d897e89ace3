import {
  Component,
  computed,
  CUSTOM_ELEMENTS_SCHEMA,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  resource,
  signal,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { legibleColor } from '@core/app/branding/palette';
import { BannerFacadeService } from '@core/app/consent/banner-facade.service';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { httpUrl } from '@core/content/links/safe-url';
import { backoffDelay } from '@core/util/streams/backoff-delay';
import { stagger } from '@core/util/streams/stagger';
import { environment } from '@environments/environment';
import { Actions, ofType } from '@ngrx/effects';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import {
  EMPTY,
  filter,
  fromEvent,
  identity,
  map,
  merge,
  of,
  pairwise,
  skip,
  switchAll,
  switchMap,
  take,
  timeout,
  timer,
  type Observable,
} from 'rxjs';
import { StreamTypeEnum, type PlaybackTokens, type StreamType } from '../../data/video.model';
import { CaptionsPreferenceService } from './captions-preference.service';
import { loadPlayer } from './load-player';
import { pathOf, PictureInPicture, isPipPlaying, videoReturnedFromPip } from './picture-in-picture';
import {
  withPlaybackEnded,
  withOfferedSource,
  withReloadedSource,
  idOf,
  urlOf,
  type PlaybackSource,
  type Playback,
} from './playback';
import { LOADER_SETTINGS, PlaybackRecovery, type PlayerMedia } from './playback-recovery';

/**
 * The backoff before a failed video is reloaded. It is long and random, because all clients may fail simultaneously.
 */
const FIRST_DELAY_MS = 2000;
const MAX_DELAY_MS = 180_000;
const TOKENS_TIMEOUT_MS = 10_000;
/** Smaller differences from the target position are ignored, because seeking interrupts the playback. */
const SEEK_TOLERANCE_S = 0.3;

interface PlayerElement extends HTMLElement {
  currentTime: number;
  metadata: object | undefined;
  media: PlayerMedia | null | undefined;
  readonly mediaController: EventTarget | null | undefined;
  pause(): void;
  play(): Promise<unknown>;
}

/** Plays a video or a live stream. Stays empty for visitors who are not logged in. */
@Component({
  selector: 'pv-mux-player',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  templateUrl: './mux-player.component.html',
  styleUrl: './mux-player.component.scss',
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
})
export class MuxPlayerComponent {
  readonly streamType = input<StreamType | null | undefined>(StreamTypeEnum.OnDemand);
  readonly contentId = input<number>();
  readonly contentTitle = input<string>();
  readonly isSimulive = input(false);
  /** Unlike `true`, 'by tap' starts this video even while another video plays in picture-in-picture. */
  readonly autoPlay = input<boolean | 'by tap'>(false);
  readonly loop = input(false);
  readonly muted = input(false);
  /** The position in seconds where a new player starts. */
  readonly startTime = input<number>();
  /** Seconds. When this changes, the player seeks to it. */
  readonly currentTime = input<number>();
  readonly hideSeekControls = input(false);
  readonly enterPip = input<Observable<unknown>>(EMPTY);
  readonly pause = input<Observable<unknown>>(EMPTY);
  /** `null` if the video has no tokens, `undefined` while they are loading. */
  readonly playbackTokens = input<PlaybackTokens | null>();
  /** Fetches new tokens, because the current ones expire while the page is open. */
  readonly fetchNewTokens = input<(currentTokens: PlaybackTokens) => Observable<PlaybackTokens | undefined>>();
  /** If set, the player loads the video from this URL, and ignores `playbackTokens`. */
  readonly overrideSrc = input<string | null>();
  /** Whether the source is a broadcast that is currently live. */
  readonly isOnAir = input(false);

  readonly videoLoaded = output();
  readonly videoPlayed = output();
  readonly videoPaused = output();
  readonly videoEnded = output();

  private readonly readRetry = inject(ReadRetryService);
  /** Emits when the user is logged out, but not when they switch to another event. */
  private readonly logout$ = inject(Actions).pipe(
    ofType(AuthenticationActions.logout, AuthInterceptorActions.refreshTokenFailure),
  );
  private readonly router = inject(Router);
  private readonly playbackRoute = this.router.url;
  private readonly player = viewChild<ElementRef<PlayerElement>>('player');
  private pip?: PictureInPicture;
  /** Whether picture-in-picture was requested while the video was still loading. */
  private pipAwaitsVideo = false;

  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly user = toSignal(inject(AuthenticationFacadeService).getUser());
  protected readonly allowAnalytics = toSignal(inject(BannerFacadeService).selectAllowAnalytics());
  /** The colour of the timeline's played part, and of a control's background on hover. */
  protected readonly accentColor = computed(() => {
    const theme = this.settings()?.theme;
    return legibleColor(theme?.accent_color, theme?.text_on_primary_color);
  });
  protected readonly loaderSettings = LOADER_SETTINGS;
  protected readonly analyticsMuxDataKey = environment.muxDataKey || null;
  protected readonly showUnmuteButton = signal(false);
  protected readonly isLoading = signal(false);

  /** The player's code is large, so it loads only if the user is logged in and the source isn't empty. */
  protected readonly playerLibrary = resource({
    params: () => (this.user() && !this.isEmpty() ? true : undefined),
    loader: loadPlayer,
  });

  protected readonly analyticsTitle = computed(() =>
    this.contentTitle() && this.contentId() ? `${this.contentTitle()} (${this.contentId()})` : null,
  );
  private readonly offeredSource = computed(
    (): PlaybackSource => {
      const url = httpUrl(this.overrideSrc());
      const isOnAir = this.isOnAir();
      return url ? { url, isOnAir } : { tokens: this.playbackTokens(), isOnAir };
    },
    // Ignores new tokens for the same source, because `renewTokens` fetches new ones when they are needed.
    { equal: (a, b) => idOf(a) === idOf(b) && a.isOnAir === b.isOnAir && (a.tokens === null) === (b.tokens === null) },
  );
  private readonly offeredSource$ = toObservable(this.offeredSource);
  protected readonly playback = linkedSignal<PlaybackSource, Playback>({
    source: this.offeredSource,
    computation: (offer, before) => withOfferedSource(before?.value, offer),
  });
  private readonly now = computed(() => this.playback().now);
  protected readonly src = computed(() => urlOf(this.now()));
  protected readonly hasVideo = computed(() => !!this.src() || !!this.now().tokens);
  readonly isEmpty = computed(() => !this.hasVideo() && this.now().tokens === null);
  readonly isWatched = computed(() => this.playback().phase === 'watched');
  /**
   * Set only if there is no media URL. Otherwise, the player would use the playback id in the tokens, and request the
   * video from the video service, not from the URL.
   */
  protected readonly tokens = computed(() => (this.src() ? null : this.now().tokens));

  /** Set if this video was playing in a picture-in-picture window that has just closed, so that it continues here. */
  protected readonly returnedVideo = computed(() => {
    const video = videoReturnedFromPip();
    return video?.page === pathOf(this.playbackRoute) && video.contentId === this.contentId() ? video : undefined;
  });
  /** Whether a new player starts automatically. After a broadcast, its replay or recording waits for a tap. */
  protected readonly startsOnLoad = computed(
    () =>
      this.hasVideo() &&
      untracked(() => this.startsAutomatically() && (this.playback().phase !== 'over' || this.now().isOnAir)),
  );

  constructor() {
    const captions = inject(CaptionsPreferenceService);
    toObservable(this.enterPip)
      .pipe(switchAll(), takeUntilDestroyed())
      .subscribe(() => {
        if (this.pip) void this.pip.enter();
        else this.pipAwaitsVideo = true;
      });
    toObservable(this.pause)
      .pipe(switchAll(), takeUntilDestroyed())
      .subscribe(() => this.player()?.nativeElement.pause());

    effect(() => {
      const player = this.player()?.nativeElement;
      // The player passes its metadata attributes to the analytics only if its `metadata` property is set.
      if (player) player.metadata = { ...player.metadata };
    });
    effect((onCleanup) => {
      const player = this.player()?.nativeElement;
      if (!player) return;
      const recovery = new PlaybackRecovery(player, {
        captions,
        nextAttempt: (failures) => {
          const attempts = player.media?._hls ? failures : 2 * failures - 1;
          const delay = backoffDelay(attempts, FIRST_DELAY_MS, MAX_DELAY_MS);
          // After a failure, the player's buttons are covered, so a tap anywhere on the player retries.
          const userRetry$ = merge(this.readRetry.tryAgain$, fromEvent(player, 'click')).pipe(map(() => true));
          const automaticRetry$ = merge(this.offeredSource$.pipe(skip(1)), timer(delay)).pipe(map(() => false));
          return merge(userRetry$, automaticRetry$).pipe(take(1));
        },
        renewTokens: (failures, isUserRetry) => this.renewTokens(failures, isUserRetry),
        reload: (tokens) => this.playback.update((before) => withReloadedSource(before, tokens)),
        end: () => this.playback.update(withPlaybackEnded),
        isOver: () => {
          const { next, now } = this.playback();
          // If `next` is live, too, it is the same broadcast after a break. The loader then continues automatically,
          // unless its error is fatal.
          return now.isOnAir && !!next && (!next.isOnAir || !!player.media?.error?.fatal);
        },
        isOnAir: () => this.now().isOnAir,
        startsAutomatically: () => this.startsAutomatically() && this.playback().phase === 'over' && this.now().isOnAir,
      }).recovery$.subscribe();
      onCleanup(() => recovery.unsubscribe());
    });
    // The player itself loads a new source only if its URL or token has changed. If neither has, this loads the source.
    toObservable(this.now)
      .pipe(
        pairwise(),
        filter(
          ([before, now]) =>
            urlOf(before) === urlOf(now) && before.tokens?.playback_token === now.tokens?.playback_token,
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.player()?.nativeElement.media?.load());
    effect(() => this.resumeReturnedVideo());
    effect(() => {
      const time = this.currentTime();
      const player = untracked(this.player)?.nativeElement;
      if (player) seekTo(player, time);
    });
  }

  private startsAutomatically(): boolean {
    return this.autoPlay() === 'by tap' || (this.autoPlay() && !isPipPlaying());
  }

  /**
   * Emits new tokens, or `undefined` to keep the current ones. Keeps them after a single failure, because expired
   * tokens are rarely its cause.
   */
  private renewTokens(failures: number, isUserRetry: boolean): Observable<PlaybackTokens | undefined> {
    const { next, now } = this.playback();
    const fetchNewTokens = this.fetchNewTokens();
    const currentTokens = now.tokens;
    if ((next && idOf(next)) || !currentTokens || !fetchNewTokens || failures < 2) return of(undefined);
    const renewed$ = fetchNewTokens(currentTokens).pipe(timeout({ first: TOKENS_TIMEOUT_MS }));
    return of(undefined).pipe(
      // Staggers automatic requests, because all clients lose a stream simultaneously.
      isUserRetry ? identity : stagger(),
      switchMap(() => this.readRetry.retryUntilSuccess(renewed$, () => currentTokens)),
      take(1),
    );
  }

  /** Continues a video that was returned from its picture-in-picture window. */
  private resumeReturnedVideo(): void {
    const player = this.player()?.nativeElement;
    const video = this.returnedVideo();
    if (!video || !player?.media?.readyState) return;
    videoReturnedFromPip.set(undefined);
    seekTo(player, video.time);
    player.play().catch(console.warn);
  }

  protected onLoadedData(): void {
    this.videoLoaded.emit();
    this.resumeReturnedVideo();
    const media = this.player()?.nativeElement.media;
    if (!media) return;
    if (this.pip?.media !== media) {
      const { router, playbackRoute, logout$ } = this;
      this.pip = new PictureInPicture(media, { router, playbackRoute, contentId: this.contentId(), logout$ });
    }
    if (this.pipAwaitsVideo) void this.pip.enter();
    this.pipAwaitsVideo = false;
    this.showUnmuteButton.set(media.muted);
  }

  protected showLoading(): void {
    const media = this.player()?.nativeElement.media;
    this.isLoading.set(!!media && !media.paused && media.readyState < HTMLMediaElement.HAVE_FUTURE_DATA);
  }

  protected setPhase(phase: Playback['phase']): void {
    this.playback.update((before) => (phase === 'over' ? withPlaybackEnded(before) : { ...before, phase }));
  }

  protected unmute(): void {
    // Uses the player's own event, so that the player remembers the choice for the next video.
    this.player()?.nativeElement.mediaController?.dispatchEvent(new CustomEvent('mediaunmuterequest'));
    this.showUnmuteButton.set(false);
  }
}

function seekTo(player: PlayerElement, time: number | undefined): void {
  if (time !== undefined && Math.abs(player.currentTime - time) > SEEK_TOLERANCE_S) player.currentTime = time;
}

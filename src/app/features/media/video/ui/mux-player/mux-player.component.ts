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
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { legibleColor } from '@core/branding/palette';
import { BannerFacadeService } from '@core/consent/banner-facade.service';
import { httpUrl } from '@core/links/safe-url';
import { FailedReads } from '@core/loading/failed-reads.service';
import { spreadOut } from '@core/streams/spread-out';
import { environment } from '@environments/environment';
import { Actions, ofType } from '@ngrx/effects';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { EMPTY, fromEvent, map, of, race, switchAll, switchMap, take, tap, timeout, type Observable } from 'rxjs';
import { StreamTypeEnum, type PlaybackTokens, type StreamType } from '../../data/video.model';
import { loadPlayer } from './load-player';
import { pageOf, PictureInPicture, playsInWindow, takenBack, type PipMedia } from './picture-in-picture';
import { LOADER_SETTINGS, PlaybackRecovery, type RecoverableMedia } from './playback-recovery';

/** The first pause before what has failed is loaded again. A hall's phones fail together, and so spread out. */
const FIRST_PAUSE_MS = 2000;
const TOKENS_TIMEOUT_MS = 10_000;
/** Moving the playback by less would only interrupt it. */
const IN_STEP_S = 0.3;

interface Source {
  address?: string;
  tokens?: PlaybackTokens | null;
}

interface PlayerElement extends HTMLElement {
  currentTime: number;
  metadata: object | undefined;
  media: (PipMedia & RecoverableMedia) | null | undefined;
  readonly mediaController: EventTarget | null | undefined;
  pause(): void;
  play(): Promise<unknown>;
}

/** The one way to play a video or a live stream. It stays empty for a visitor who is not logged in. */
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
  /** Only a tap starts it while another video plays in its own window. */
  readonly autoPlay = input<boolean | 'by tap'>(false);
  readonly loop = input(false);
  readonly muted = input(false);
  /** Seconds. */
  readonly startTime = input<number>();
  /** A change moves the playback to this second, once there is a player. */
  readonly currentTime = input<number>();
  readonly hideSeekControls = input(false);
  readonly enterPip = input<Observable<unknown>>(EMPTY);
  readonly pause = input<Observable<unknown>>(EMPTY);
  readonly playbackTokens = input<PlaybackTokens | null>();
  /** Asks for others in the place of the held tokens, as those of a page that stays open run out. */
  readonly newTokens = input<(held: PlaybackTokens) => Observable<PlaybackTokens | undefined>>();
  /** A media address to play in place of the tokens' stream. */
  readonly overrideSrc = input<string | null>();

  readonly videoLoaded = output();
  readonly videoPlayed = output();
  readonly videoPaused = output();
  readonly videoEnded = output();

  private readonly failedReads = inject(FailedReads);
  /** A move to another event is none. */
  private readonly logout$ = inject(Actions).pipe(
    ofType(AuthenticationActions.logout, AuthInterceptorActions.refreshTokenFailure),
  );
  private readonly router = inject(Router);
  private readonly playbackRoute = this.router.url;
  private readonly player = viewChild<ElementRef<PlayerElement>>('player');
  private pip?: PictureInPicture;
  /** Picture-in-picture was asked for while the video was still loading. */
  private pipAwaitsVideo = false;
  private areTokensRefused = false;
  private readonly isAlone = !playsInWindow();

  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly user = toSignal(inject(AuthenticationFacadeService).getUser());
  protected readonly allowAnalytics = toSignal(inject(BannerFacadeService).selectAllowAnalytics());
  /** Marks how much has been played, and lies under a control's icon while the pointer is on it. */
  protected readonly accentColor = computed(() => {
    const theme = this.settings()?.theme;
    return legibleColor(theme?.accent_color, theme?.text_on_primary_color);
  });
  protected readonly loaderSettings = LOADER_SETTINGS;
  protected readonly analyticsMuxDataKey = environment.muxDataKey || null;
  protected readonly showUnmuteButton = signal(false);
  protected readonly isLoading = signal(false);

  /** The player's code is large, so it is fetched only for someone who can watch. */
  protected readonly library = resource({
    params: () => (this.user() ? true : undefined),
    loader: loadPlayer,
  });

  protected readonly analyticsTitle = computed(() =>
    this.contentTitle() && this.contentId() ? `${this.contentTitle()} (${this.contentId()})` : null,
  );
  private readonly given = computed(
    (): Source => {
      const address = httpUrl(this.overrideSrc());
      return address ? { address } : { tokens: this.playbackTokens() };
    },
    { equal: (before, now) => before.address === now.address && before.tokens === now.tokens },
  );
  /** How far its viewer has come with what plays now. */
  protected readonly progress = signal<'awaited' | 'watched' | 'over'>('awaited');
  /**
   * Whoever is watching sees it to the end, even if there is a replay or a recording by then. But a dead encoder may
   * never say that it has ended, and another address is for a broadcast that has moved.
   */
  private readonly source = linkedSignal<Source, Source>({
    source: this.given,
    computation: (given, before) => {
      const isWatched = this.progress() === 'watched' && !untracked(this.isLoading);
      return before && !given.address && isWatched ? before.value : given;
    },
  });
  private readonly heldTokens = linkedSignal(() => this.source().tokens);
  protected readonly src = computed(() => this.source().address ?? streamUrl(this.heldTokens()));
  /** No tokens beside an address: with a playback id, the player asks the video service for everything. */
  protected readonly tokens = computed(() => (this.src() ? null : this.heldTokens()));

  /** This video, if it has just been taken back from its window. */
  protected readonly returned = computed(() => {
    const video = takenBack();
    return video?.page === pageOf(this.playbackRoute) && video.contentId === this.contentId() ? video : undefined;
  });
  protected readonly startsByItself = computed(
    () => this.autoPlay() && (this.isAlone || this.autoPlay() === 'by tap') && this.progress() !== 'over',
  );

  constructor() {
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
      // The player hands its metadata attributes to the analytics only when this property is set.
      if (player) player.metadata = { ...player.metadata };
    });
    effect((onCleanup) => {
      const player = this.player()?.nativeElement;
      if (!player) return;
      const recovery = new PlaybackRecovery(player, {
        nextTry: (failures) => this.failedReads.nextTry(undefined, failures, FIRST_PAUSE_MS),
        renewAddress: (failures) => this.renewTokens(failures),
      });
      const tries = recovery.tries$.subscribe();
      onCleanup(() => tries.unsubscribe());
    });
    effect(() => this.takeOver());
    effect(() => {
      const time = this.currentTime();
      const player = untracked(this.player)?.nativeElement;
      if (player) moveTo(player, time);
    });
  }

  /** Emits whether the video's address has changed by it. After one failure, the tokens are rarely to blame. */
  private renewTokens(failures: number): Observable<boolean> {
    if (this.source() !== this.given()) {
      return this.playsNoMore().pipe(
        tap(() => this.progress.set('over')),
        map(() => true),
      );
    }
    const [held, ask] = [this.heldTokens(), this.newTokens()];
    if (!held || !ask || this.source().address || this.areTokensRefused || failures < 2) return of(false);
    const renewed$ = ask(held).pipe(timeout({ first: TOKENS_TIMEOUT_MS }));
    return of(undefined).pipe(
      // A hall's phones lose a stream in the same moment.
      spreadOut(),
      switchMap(() => this.failedReads.untilAnswered(renewed$, () => held)),
      take(1),
      map((tokens) => {
        this.areTokensRefused = !tokens;
        if (!tokens) return false;
        this.heldTokens.set(tokens);
        return tokens.playback_token !== held.playback_token;
      }),
    );
  }

  /** What was fetched before a failure is still heard. */
  private playsNoMore(): Observable<unknown> {
    const player = this.player()?.nativeElement;
    const { paused = true, readyState = 0 } = player?.media ?? {};
    const plays = !paused && readyState >= HTMLMediaElement.HAVE_FUTURE_DATA;
    return player && plays ? race(fromEvent(player, 'waiting'), fromEvent(player, 'ended')).pipe(take(1)) : of(null);
  }

  /** Goes on with what has been taken back from its window. */
  private takeOver(): void {
    const [player, video] = [this.player()?.nativeElement, this.returned()];
    if (!video || !player?.media?.readyState) return;
    takenBack.set(undefined);
    moveTo(player, video.time);
    player.play().catch(console.warn);
  }

  protected onLoadedData(): void {
    this.videoLoaded.emit();
    this.takeOver();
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

  protected onEnded(): void {
    this.progress.set('over');
    this.videoEnded.emit();
  }

  protected unmute(): void {
    // The player remembers for the next video what it is asked for in its own way.
    this.player()?.nativeElement.mediaController?.dispatchEvent(new CustomEvent('mediaunmuterequest'));
    this.showUnmuteButton.set(false);
  }
}

function moveTo(player: PlayerElement, time: number | undefined): void {
  if (time !== undefined && Math.abs(player.currentTime - time) > IN_STEP_S) player.currentTime = time;
}

function streamUrl(tokens: PlaybackTokens | null | undefined): string | undefined {
  if (!tokens || !environment.videoStreamUrl) return undefined;
  const [id, token] = [tokens.playback_id, tokens.playback_token].map(encodeURIComponent);
  return `${environment.videoStreamUrl}${id}.m3u8?token=${token}`;
}

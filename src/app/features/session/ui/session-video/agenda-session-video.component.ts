import { Component, computed, inject, input, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { StorageService } from '@core/device/storage/storage.service';
import { TickerService } from '@core/util/time/ticker.service';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { LiveStreamApiService } from '@features/media/live-stream/data/live-stream-api.service';
import { VideoApiService } from '@features/media/video/data/video-api.service';
import { StreamTypeEnum, type PlaybackTokens } from '@features/media/video/data/video.model';
import { MuxPlayerComponent } from '@features/media/video/ui/mux-player/mux-player.component';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, filter, pairwise, Subject, switchMap } from 'rxjs';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { isSimulive, playedStream, replayOf, videoStatus } from '../../data/session-rules';
import { AgendaSessionVideoControlsComponent } from './agenda-session-video-controls.component';

const ASLEEP_MS = 5000;

@Component({
  selector: 'pv-agenda-session-video',
  imports: [AgendaSessionVideoControlsComponent, MuxPlayerComponent, TranslatePipe],
  templateUrl: './agenda-session-video.component.html',
  styleUrl: './agenda-session-video.component.scss',
})
export class AgendaSessionVideoComponent implements OnInit {
  private readonly appName = injectAppName();
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly storage = inject(StorageService);
  private readonly streams = inject(LiveStreamApiService);
  private readonly videoApi = inject(VideoApiService);
  private readonly hiddenKey = `${this.appName()}-session-video-hidden`;
  /** The time that `status` is based on. It changes only when a simulive video starts or ends. */
  private readonly checkedAt = signal(Date.now());

  readonly session = input.required<SessionRecord>();
  readonly playbackTokens = input<PlaybackTokens>();
  /** Set on a phone or tablet, where the player starts muted. */
  readonly isMobile = input(false);

  protected readonly enterPip$ = new Subject<void>();
  protected readonly videoHidden = signal(this.storage.getFromStorage(this.hiddenKey) === true);
  protected readonly simuliveStartTimeOffset = signal<number | undefined>(undefined);
  protected readonly collapseLabels = toSignal(
    inject(BreakpointService).matches(`(max-width: ${BREAKPOINTS.Large}px)`),
    { requireSync: true },
  );

  protected readonly status = computed(() => videoStatus(this.session(), this.checkedAt()));
  private readonly player = viewChild(MuxPlayerComponent);
  /**
   * Whether the broadcast hasn't begun yet. `false` if the user is watching a stream that becomes idle again, so that
   * the stream plays to its end.
   */
  protected readonly isAwaited = computed(() => this.status() === 'upcoming' && !this.player()?.isWatched());
  protected readonly isBroadcasting = computed(() => isSimulive(this.session()) && this.status() === 'on-now');
  protected readonly address = computed(() => playedStream(this.session())?.stream_url);
  protected readonly fetchNewTokens = () => {
    const session = this.session();
    const played = playedStream(session);
    const replay = replayOf(session);
    if (played) return this.streams.renewPlaybackTokens(this.appName(), played.id);
    const replay$ = replay ? this.streams.renewPlaybackTokens(this.appName(), replay.id) : undefined;
    return this.videoApi.renewVideoTokens(this.appName(), session.video?.id ?? NaN, replay$);
  };
  protected readonly content = computed(() => this.session().video ?? this.session().livestream);

  protected readonly poster = computed(() => {
    const { video, livestream } = this.session();
    return video?.poster || video?.thumbnail || livestream?.poster;
  });

  protected readonly muxStreamType = computed(() => {
    if (this.status() === 'concluded') return StreamTypeEnum.OnDemand;
    return playedStream(this.session())?.ultra_low_latency ? StreamTypeEnum.LowLatencyLive : StreamTypeEnum.Live;
  });

  /** The initial value of `isMobile`. Later values are ignored, so that rotating a tablet doesn't mute the video. */
  protected startsMuted = false;

  constructor() {
    const ticker = inject(TickerService);
    toObservable(computed(() => (isSimulive(this.session()) ? Date.parse(this.session().start) : NaN)))
      .pipe(
        switchMap((start) => ticker.whenDue(start)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.checkedAt.set(Date.now());
        this.seekToBroadcast();
      });
    // Seeks to the broadcast's current position after a laptop has slept, because the broadcast has continued in the
    // meantime.
    toObservable(this.isBroadcasting)
      .pipe(
        switchMap((isBroadcasting) => (isBroadcasting ? ticker.every(1000) : EMPTY)),
        pairwise(),
        filter(([before, now]) => now - before > ASLEEP_MS),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.seekToBroadcast());
  }

  ngOnInit(): void {
    this.startsMuted = this.isMobile();
    this.seekToBroadcast();
  }

  /** Seeks a simulive video to the broadcast's current position. Call when the video starts or resumes. */
  protected seekToBroadcast(): void {
    if (this.isBroadcasting()) this.simuliveStartTimeOffset.set((Date.now() - Date.parse(this.session().start)) / 1000);
  }

  protected onEnded(): void {
    if (!this.isBroadcasting()) return;
    this.checkedAt.set(Date.now());
    this.simuliveStartTimeOffset.set(0);
  }

  protected toggleVideo(): void {
    this.videoHidden.update((hidden) => !hidden);
    this.storage.setStorageItem(this.hiddenKey, this.videoHidden());
  }

  protected leaveSession(): void {
    this.facade.dispatch(AgendaSessionActions.leaveSession());
  }
}

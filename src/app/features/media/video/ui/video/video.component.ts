import { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { parseWholeId } from '@core/api/http/api-path';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { DurationPipe } from '@shared/pipes/duration.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { Observable } from 'rxjs';
import { VideoApiService } from '../../data/video-api.service';
import type { PlaybackTokens, Video } from '../../data/video.model';
import { IntersectionObserverDirective, type VisibilityState } from '../intersection-observer.directive';
import { MuxPlayerComponent } from '../mux-player/mux-player.component';

type VideoStep = 'Idle' | 'Fetching' | 'WaitingForPlay' | 'Ready' | 'Error';

/** A video within other content. It fetches its record when it becomes visible, and plays after a tap. */
@Component({
  selector: 'pv-video',
  imports: [
    DurationPipe,
    IntersectionObserverDirective,
    LoadingSpinnerComponent,
    MuxPlayerComponent,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './video.component.html',
  styleUrl: './video.component.scss',
  // A tap on the video must not open the post or the link around it.
  host: { '(click)': '$event.preventDefault(); $event.stopPropagation()' },
})
export class VideoComponent {
  readonly videoid = input(undefined, { transform: parseWholeId });

  private readonly api = inject(VideoApiService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly isAuthenticated = toSignal(inject(AuthenticationFacadeService).isAuthenticated());

  protected readonly step = signal<VideoStep>('Idle');
  protected readonly video = signal<Video | undefined>(undefined);
  protected readonly tokens = signal<PlaybackTokens | undefined>(undefined);
  protected readonly error = signal('');
  protected readonly fetchNewTokens = ({ playback_id }: PlaybackTokens) =>
    this.api.renewPlaybackTokens(this.appName(), this.videoid() ?? NaN, playback_id);
  protected readonly posterUrl = computed(() => this.video()?.poster || this.video()?.thumbnail);

  protected onVisibilityChange(state: VisibilityState): void {
    if (state !== 'Visible') return;
    this.fetch(
      (id) => this.api.getVideo(this.appName(), id),
      (video) => {
        this.video.set(video);
        this.step.set('WaitingForPlay');
      },
    );
  }

  protected play(): void {
    if (!this.isAuthenticated()) {
      this.step.set('WaitingForPlay');
      void this.loginPrompt.showPrompt('VIDEO_LOGIN_TO_WATCH');
      return;
    }
    this.fetch(
      (id) => this.api.getVideoTokens(this.appName(), id),
      (tokens) => {
        this.tokens.set(tokens);
        this.step.set('Ready');
      },
    );
  }

  private fetch<Result>(request: (id: number) => Observable<Result>, next: (result: Result) => void): void {
    const id = this.videoid();
    if (id === undefined) {
      this.fail('Not Found');
      return;
    }
    this.step.set('Fetching');
    request(id)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({ next, error: (error: Error) => this.fail(describe(error)) });
  }

  private fail(reason: string): void {
    this.error.set(reason);
    this.step.set('Error');
  }
}

function describe(error: Error): string {
  if (!(error instanceof HttpErrorResponse)) return error.message;
  // HTTP/2 responses have no status text, so Angular's HTTP client sets it to "OK".
  const { status, statusText } = error as { status: number; statusText: string };
  return statusText && statusText !== 'OK' ? statusText : String(status);
}

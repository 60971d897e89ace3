import { inject, Service } from '@angular/core';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { hasStatus } from '@core/http/http-status';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { catchError, EMPTY, ignoreElements, map, merge, of, shareReplay, tap, type Observable } from 'rxjs';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiService } from './live-stream-api.service';
import type { LiveStream } from './live-stream.model';

export interface LiveStreamPlayback {
  stream?: LiveStream;
  tokens?: PlaybackTokens;
}

@Service()
export class LiveStreamPlaybackService {
  private readonly api = inject(LiveStreamApiService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly store = inject(Store);

  /** The stream and its tokens, each as it arrives. Without the stream the user is taken elsewhere. */
  load(appName: string, streamId: number): Observable<LiveStreamPlayback> {
    const tokens$ = this.api.fetchPlaybackTokens(appName, streamId).pipe(
      map((tokens) => ({ tokens })),
      catchError((error: unknown) => {
        if (!hasStatus(error, 401)) return of({ tokens: undefined });
        this.loginPrompt.navigateToLoginWithRedirect();
        return EMPTY;
      }),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
    // It waits for the tokens, since a refusal of those leads to the login page instead.
    const notFound$ = tokens$.pipe(
      tap(() =>
        this.store.dispatch(
          NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.error404], extras: { replaceUrl: true } }),
        ),
      ),
      ignoreElements(),
    );
    const stream$ = this.api.fetchSingleLiveStream(appName, streamId).pipe(
      map((stream) => ({ stream })),
      catchError(() => notFound$),
    );
    return merge(tokens$, stream$);
  }

  /** The stream alone, for someone who is watching it: new tokens would start it again, and a failure changes nothing. */
  refresh(appName: string, streamId: number): Observable<LiveStreamPlayback> {
    return this.api.fetchSingleLiveStream(appName, streamId).pipe(
      map((stream) => ({ stream })),
      catchError(() => EMPTY),
    );
  }
}

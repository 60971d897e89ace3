import { inject, Injectable } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import type { TopicMessage } from '@core/api/models/realtime.model';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { stagger } from '@core/util/streams/stagger';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, filter, identity, map, merge, of, skip, switchMap, type Observable } from 'rxjs';
import { LiveStreamAblyService } from './live-stream-ably.service';
import { LiveStreamApiService } from './live-stream-api.service';
import { liveStreamPageFeature } from './live-stream-page.reducer';
import { needsPlaybackTokens } from './live-stream-rules';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';

@Injectable()
export class LiveStreamPageEffects {
  private readonly api = inject(LiveStreamApiService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly liveStreamAbly = inject(LiveStreamAblyService);
  private readonly store = inject(Store);
  private readonly isAuthenticated = this.store.selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly page = this.store.selectSignal(liveStreamPageFeature.selectLiveStreamPageState);
  private readonly settingsSaved$ = inject(AppCoreFacadeService)
    .getAppSettings()
    .pipe(
      skip(1),
      map(() => undefined),
    );

  readonly fetchStream$ = createEffect(() =>
    readLive({
      on: [LiveStreamPageActions.enterPage],
      until: [LiveStreamPageActions.leavePage],
      changes: ({ streamId }) =>
        merge(
          this.messaging.getTopicStream<LiveStream>('livestream').pipe(filter(({ data }) => data.id === streamId)),
          this.settingsSaved$,
        ),
      read: ({ streamId }, appName) =>
        this.api
          .fetchSingleLiveStream(appName, streamId)
          .pipe(map((stream) => LiveStreamApiActions.getLiveStreamSuccess({ stream }))),
      resultFromChange: (message) => this.streamChanges([message], EMPTY),
      reload: ({ streamId }, appName, messages) =>
        this.streamChanges(messages, this.api.fetchSingleLiveStream(appName, streamId)),
      failure: LiveStreamApiActions.getLiveStreamFailure,
      suppressErrorToast: true,
    }),
  );

  readonly fetchPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [LiveStreamPageActions.enterPage, LiveStreamPageActions.streamChanged],
      until: [LiveStreamPageActions.leavePage],
      read: (action, appName) => {
        if ('stream' in action && !needsPlaybackTokens(action.stream, this.page().tokens)) return EMPTY;
        return of('stream' in action ? action.stream.id : action.streamId).pipe(
          'isFromMessage' in action && action.isFromMessage ? stagger() : identity,
          switchMap((streamId) => this.api.fetchPlaybackTokens(appName, streamId)),
          map((tokens) => LiveStreamApiActions.getPlaybackTokensSuccess({ tokens })),
        );
      },
      failure: LiveStreamApiActions.getPlaybackTokensFailure,
      suppressErrorToast: true,
    }),
  );

  /**
   * Opens the login page after a 401 response. If the user is still logged in, logs them out first, because the login
   * page redirects users who are logged in. A 401 response is possible even if their token has just been renewed.
   */
  readonly logInAgain$ = createSideEffect([LiveStreamApiActions.getPlaybackTokensFailure], ({ error }) => {
    if (!hasStatus(error, 401)) return;
    if (this.isAuthenticated()) this.store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error }));
    else this.loginPrompt.navigateToLoginWithRedirect();
  });

  private streamChanges(messages: (TopicMessage<LiveStream> | undefined)[], read$: Observable<LiveStream>) {
    return this.liveStreamAbly
      .getChanges(messages, read$, () => this.page().stream)
      .pipe(map((stream) => LiveStreamPageActions.streamChanged({ stream, isFromMessage: messages.some(Boolean) })));
  }
}

import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, from, ignoreElements, map, of, tap } from 'rxjs';
import { playbackErrorText } from './playback-error-text';
import { VideoApiService } from './video-api.service';
import { VodApiService } from './vod-api.service';
import { VodActions } from './vod.actions';

@Injectable()
export class VodEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(VodApiService);
  private readonly isAuthenticated = inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly toast = inject(ToastService);
  private readonly videoApi = inject(VideoApiService);

  readonly fetchVodModule$ = createEffect(() =>
    readLatest({
      on: [VodActions.getVODModule],
      until: [VodActions.leaveLandingPage],
      read: ({ moduleId }, appName) =>
        this.api.getVodModule(appName, moduleId).pipe(map((module) => VodActions.getVODModuleSuccess({ module }))),
      failure: VodActions.getVODModuleFailure,
    }),
  );

  readonly playVideo$ = createEffect(() =>
    this.actions$.pipe(
      ofType(VodActions.playVideo),
      exhaustMap(({ video }) => {
        const urlSegments = [MODULE_ROUTE_PATHS.videolibrary, 'video', video.id];
        return this.isAuthenticated()
          ? of(NavigationActions.goToAppModulePage({ urlSegments }))
          : from(this.loginPrompt.showPrompt('VOD_LOGIN_PROMPT')).pipe(ignoreElements());
      }),
    ),
  );

  readonly getVideoPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [VodActions.getVideoPlaybackTokens],
      until: [VodActions.leaveVideoPage],
      read: ({ video }, appName) =>
        this.videoApi
          .getVideoTokens(appName, video.id)
          .pipe(map((playbackTokens) => VodActions.getVideoPlaybackTokensSuccess({ video, playbackTokens }))),
      failure: ({ error }, { moduleId }) => VodActions.getVideoPlaybackTokensFailure({ error, moduleId }),
      suppressErrorToast: true,
    }),
  );

  readonly redirectToModule$ = createEffect(() =>
    this.actions$.pipe(
      ofType(VodActions.getVideoPlaybackTokensFailure),
      tap(({ error }) => this.toast.errorUnlessShown(error, playbackErrorText(error))),
      map(({ moduleId }) =>
        NavigationActions.goToAppModule({
          urlSegments: [moduleId, MODULE_ROUTE_PATHS.videolibrary],
          // Replaces the history entry. Otherwise, the browser's Back button would reopen the video, which would fail
          // and redirect to the library again.
          extras: { replaceUrl: true },
        }),
      ),
    ),
  );

  readonly likeVideo$ = createEffect(() =>
    write({
      on: [VodActions.likeVideo],
      key: ({ videoId }) => videoId,
      send: ({ videoId }, appName) =>
        this.api.likeVideo(appName, videoId).pipe(map(() => VodActions.likeVideoSuccess({ videoId }))),
      failure: VodActions.likeVideoFailure,
    }),
  );

  readonly unlikeVideo$ = createEffect(() =>
    write({
      on: [VodActions.unlikeVideo],
      key: ({ videoId }) => videoId,
      send: ({ videoId }, appName) =>
        this.api.unlikeVideo(appName, videoId).pipe(map(() => VodActions.unlikeVideoSuccess({ videoId }))),
      failure: VodActions.unlikeVideoFailure,
    }),
  );
}

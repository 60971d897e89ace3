import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, forkJoin, from, ignoreElements, map, of } from 'rxjs';
import { LiveStreamApiService } from './live-stream-api.service';
import { LiveStreamApiActions, LiveStreamListPageActions } from './live-stream.actions';

@Injectable()
export class LiveStreamEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(LiveStreamApiService);
  private readonly appName = injectAppName();
  private readonly isAuthenticated = inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly loginPrompt = inject(LoginPromptService);

  readonly liveStreamListPageData$ = createEffect(() =>
    readLatest({
      on: [LiveStreamListPageActions.enterPage, LiveStreamListPageActions.refreshPageData],
      until: [LiveStreamListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, appName) =>
        forkJoin({
          liveStreams: this.api.getLiveStreams(appName),
          liveStreamModule: this.api.getLiveStreamModule(appName, moduleId),
        }).pipe(map(LiveStreamApiActions.getLiveStreamsPageDataSuccess)),
      failure: LiveStreamApiActions.getLiveStreamsPageDataFailure,
    }),
  );

  readonly viewStream$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LiveStreamListPageActions.viewStream),
      exhaustMap(({ streamId }) => {
        const urlSegments = [ROUTE_PATHS.liveStream, streamId];
        if (this.isAuthenticated()) return of(NavigationActions.goToAppPage({ urlSegments }));
        const url = ['', this.appName(), ...urlSegments].join('/');
        return from(this.loginPrompt.showPrompt('LIVE_STREAM_LOGIN_PROMPT', url)).pipe(ignoreElements());
      }),
    ),
  );
}

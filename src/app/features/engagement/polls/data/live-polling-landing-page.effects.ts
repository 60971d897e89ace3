import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { distinctUntilChanged, filter, map, switchMap, takeUntil } from 'rxjs';
import { LivePollingApiService } from './live-polling-api.service';
import { LivePollingFacadeService } from './live-polling-facade.service';
import { LivepollingApiActions, LivePollingLandingPageActions } from './live-polling.actions';

@Injectable()
export class LivePollingLandingPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(LivePollingApiService);
  private readonly facade = inject(LivePollingFacadeService);

  // Leaving the page doesn't cancel this request. If the settings from the last visit contain a live poll, the page
  // redirects there immediately, but the next visit still needs the new settings.
  readonly moduleData$ = createEffect(() =>
    readLatest({
      on: [LivePollingLandingPageActions.enterPage],
      read: ({ livePollingModuleId }, appName) =>
        this.api
          .getLivePollingModule(appName, livePollingModuleId)
          .pipe(
            map((livePollingModule) =>
              LivepollingApiActions.getLivepollingLandingPageDataSuccess({ livePollingModuleId, livePollingModule }),
            ),
          ),
      failure: LivepollingApiActions.getLivepollingLandingPageDataFailure,
    }),
  );

  readonly redirect$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollingLandingPageActions.enterPage),
      switchMap(({ livePollingModuleId }) =>
        this.facade.getLivePollingLandingPageState().pipe(
          map(({ livePollingModules }) => livePollingModules[livePollingModuleId]?.livepollgroup),
          filter(Boolean),
          distinctUntilChanged(),
          takeUntil(this.actions$.pipe(ofType(LivePollingLandingPageActions.leavePage))),
        ),
      ),
      map((id) =>
        NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.livePoll, id], extras: { replaceUrl: true } }),
      ),
    ),
  );
}

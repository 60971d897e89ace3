import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { hasMorePages, adjacentPage } from '@core/data/paging/page-window';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { debounceWithMaxWait } from '@core/util/streams/debounce-with-max-wait';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, map, type Observable } from 'rxjs';
import { GamificationApiService } from './gamification-api.service';
import { GamificationFacadeService } from './gamification-facade.service';
import { GamificationApiActions, GamificationLeaderboardPageActions as PageActions } from './gamification.actions';

const TOPICS = ['challengecompletion', 'challengemodule'];

@Injectable()
export class GamificationLeaderboardPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(GamificationApiService);
  private readonly gamification = inject(GamificationFacadeService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly getGamificationLeaderboardPageData$ = createEffect(() =>
    readLive({
      on: [PageActions.enterPage],
      until: [PageActions.leavePage],
      changes: () => this.messaging.getMessageStream(TOPICS).pipe(debounceWithMaxWait()),
      read: ({ challengeModuleId }, appName) => this.readFirstPage(appName, challengeModuleId),
      // A reload keeps only the first page, so a user who has scrolled down would lose their place. Skips the reload if
      // the first page has been unloaded, or if several pages are loaded and no realtime message has announced a
      // change.
      reload: ({ challengeModuleId }, appName, changes) => {
        const { window } = this.gamification.leaderboardView();
        const wouldLosePlace = hasMorePages(window, 'top') || (window.pages.length > 1 && changes.length === 0);
        return wouldLosePlace ? EMPTY : this.readFirstPage(appName, challengeModuleId);
      },
      failure: GamificationApiActions.getLeaderboardPageDataFailure,
    }),
  );

  readonly fetchLeaderboardPage$ = createEffect(() =>
    readLatest({
      on: [PageActions.scrollTo],
      until: [PageActions.enterPage, PageActions.leavePage, GamificationApiActions.getLeaderboardPageDataSuccess],
      read: () => {
        const { window } = this.gamification.leaderboardView();
        const url = window.pending && adjacentPage(window, window.pending).url;
        if (!url) return EMPTY;
        return this.api
          .getLeaderboardPage(url)
          .pipe(
            map((paginatedResponse) =>
              GamificationApiActions.getLeaderboardPageFromCursorSuccess({ paginatedResponse }),
            ),
          );
      },
      failure: GamificationApiActions.getLeaderboardPageFromCursorFailure,
    }),
  );

  readonly goToProfile$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.goToProfile),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );

  private readFirstPage(appName: string, moduleId: number): Observable<Action> {
    return this.api.getLeaderboardInitialPage(appName, moduleId).pipe(
      map((paginatedResponse) =>
        GamificationApiActions.getLeaderboardPageDataSuccess({
          paginatedResponse,
          moduleId,
          playerId: this.person()?.id,
        }),
      ),
    );
  }
}

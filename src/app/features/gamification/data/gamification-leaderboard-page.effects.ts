import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { pageBeyond } from '@core/paging/page-window';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { coalesceReloads } from '@core/realtime/coalesce-reloads';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, debounceTime, EMPTY, map, of, startWith, switchMap, takeUntil } from 'rxjs';
import { GamificationApiService } from './gamification-api.service';
import { GamificationFacadeService } from './gamification-facade.service';
import { GamificationApiActions, GamificationLeaderboardPageActions as PageActions } from './gamification.actions';

const TOPICS = ['challengecompletion', 'challengemodule'];
const UPDATE_DEBOUNCE_MS = 500;
const PAGE_ENDED = [PageActions.leavePage, AppCoreActions.initialiseApp];

@Injectable()
export class GamificationLeaderboardPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(GamificationApiService);
  private readonly appName = injectAppName();
  private readonly gamification = inject(GamificationFacadeService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly toastService = inject(ToastService);

  private readonly entered$ = this.actions$.pipe(ofType(PageActions.enterPage));
  private readonly ended$ = this.actions$.pipe(ofType(...PAGE_ENDED));

  /** Only while the top of the ranking is held: a reload would pull someone further down away from their place. */
  readonly listenForLeaderboardUpdates$ = createEffect(() =>
    this.entered$.pipe(
      switchMap(({ challengeModuleId }) =>
        this.gamification.getScrollTopDisabled().pipe(
          switchMap((atTop) =>
            atTop ? this.messaging.getMessageStream(TOPICS).pipe(debounceTime(UPDATE_DEBOUNCE_MS)) : EMPTY,
          ),
          map(() => PageActions.realtimeUpdate({ challengeModuleId })),
          takeUntil(this.ended$),
        ),
      ),
    ),
  );

  readonly getGamificationLeaderboardPageData$ = createEffect(() =>
    this.entered$.pipe(
      switchMap((entry) =>
        this.actions$.pipe(
          ofType(PageActions.realtimeUpdate),
          startWith(entry),
          coalesceReloads((trigger) => this.readFirstPage(trigger.challengeModuleId, { quiet: trigger !== entry })),
          takeUntil(this.ended$),
        ),
      ),
    ),
  );

  readonly fetchLeaderboardPage$ = createEffect(() =>
    readLatest({
      on: [PageActions.scrollTo],
      until: [...PAGE_ENDED, PageActions.enterPage, GamificationApiActions.getLeaderboardPageDataSuccess],
      read: () => {
        const { window } = this.gamification.leaderboardView();
        const url = window.pending && pageBeyond(window, window.pending).url;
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

  private readFirstPage(moduleId: number, { quiet }: { quiet: boolean }) {
    return this.api.getLeaderboardInitialPage(this.appName(), moduleId).pipe(
      map((paginatedResponse) => GamificationApiActions.getLeaderboardPageDataSuccess({ paginatedResponse })),
      catchError((error: unknown) => {
        if (!quiet) this.toastService.errorUnlessAnnounced(error);
        return of(GamificationApiActions.getLeaderboardPageDataFailure({ error }));
      }),
    );
  }
}

import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { adjacentPage, readPageOrFirst, type ScrollPosition } from '@core/data/paging/page-window';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { defer, EMPTY, forkJoin, map, mergeMap, NEVER, of, switchMap, takeUntil, type Observable } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import { ActivityFeedApiActions, ActivityFeedListActions } from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import type { PostMessage } from './feed-post.model';
import { FeedWritesService } from './feed-writes.service';
import { LIST_RESTARTS } from './list.reducer';

const PAGE_SIZE = 15;

@Injectable()
export class ActivityFeedListEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ActivityFeedApiService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly store = inject(Store);
  private readonly writes = inject(FeedWritesService);
  private readonly list = this.store.selectSignal(activityFeedFeature.selectListState);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly activityFeedPageData$ = createEffect(() =>
    readLive({
      on: [ActivityFeedListActions.enterPage, ...LIST_RESTARTS],
      until: [ActivityFeedListActions.leavePage],
      // Realtime messages update single posts or announce new posts, so only missed messages cause a reload.
      changes: () => NEVER,
      read: (_, appName) => {
        const { moduleId, window } = this.list();
        if (moduleId === undefined) return EMPTY;
        const read = (page: number, limit = PAGE_SIZE) =>
          this.api.getPaginatedPosts(appName, moduleId, page * PAGE_SIZE, limit);
        return this.writes
          .readUpToDate(
            forkJoin({
              module: this.api.getFeedModule(appName, moduleId),
              initialPage: readPageOrFirst(window.first, read),
              top: window.first > 0 ? read(0, 1) : of(undefined),
            }),
          )
          .pipe(
            map(({ module, initialPage: { first, page: posts }, top = posts }) =>
              ActivityFeedApiActions.getActivityFeedPageDataSuccess({
                module,
                posts,
                first,
                newestPost: top.results[0],
              }),
            ),
          );
      },
      reload: (_, appName) => this.writes.readUpToDate(defer(() => this.catchUp(appName))),
      failure: ActivityFeedApiActions.getActivityFeedPageDataFailure,
    }),
  );

  readonly fetchNextPage$ = createEffect(() =>
    readLatest({
      on: [ActivityFeedListActions.scrollTo],
      until: [ActivityFeedListActions.enterPage, ActivityFeedListActions.leavePage, ...LIST_RESTARTS],
      read: ({ position }, appName) => this.writes.readUpToDate(defer(() => this.readAdjacentPage(appName, position))),
      failure: ActivityFeedApiActions.fetchPaginationFailure,
    }),
  );

  readonly listenForNewPosts$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedListActions.enterPage),
      switchMap(() =>
        this.ably
          .getTopicStream<PostMessage>('feedpost')
          .pipe(takeUntil(this.actions$.pipe(ofType(ActivityFeedListActions.leavePage)))),
      ),
      mergeMap(({ action, data: { id, author_inlined: author } }) =>
        action === 'create' && id && author && author.id !== this.person()?.id
          ? [ActivityFeedListActions.realtimePostCreation({ postId: id })]
          : [],
      ),
    ),
  );

  readonly navigateToPost$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedListActions.clickPost),
      map(({ moduleId, postId }) =>
        NavigationActions.goToAppModule({ urlSegments: [moduleId, MODULE_ROUTE_PATHS.feed, postId] }),
      ),
    ),
  );

  readonly loginToPost$ = createSideEffect([ActivityFeedListActions.clickLoginToPost], () =>
    this.loginPrompt.navigateToLoginWithRedirect(),
  );

  /** Catches up on missed messages: updates or removes the loaded posts in place, and announces new posts. */
  private catchUp(appName: string): Observable<Action> {
    const { moduleId, window, count, newestCreated } = this.list();
    if (moduleId === undefined) return EMPTY;

    return this.api.getPaginatedPosts(appName, moduleId, 0, PAGE_SIZE).pipe(
      switchMap((top) => {
        // The loaded posts have moved down by the number of new posts.
        const offset = Math.max(0, window.first * PAGE_SIZE + top.count - count);
        const loadedPosts$ =
          offset === 0 && window.pages.length === 1
            ? of(top)
            : this.api.getPaginatedPosts(appName, moduleId, offset, window.pages.length * PAGE_SIZE);
        return loadedPosts$.pipe(
          mergeMap((loadedPosts) => [
            ActivityFeedApiActions.refreshPostsSuccess({
              posts: loadedPosts.results,
              isStart: offset === 0,
              isEnd: !loadedPosts.next,
            }),
            ...top.results
              .filter(({ created, author }) => created > newestCreated && author?.id !== this.person()?.id)
              .map(({ id }) => ActivityFeedListActions.realtimePostCreation({ postId: id })),
          ]),
        );
      }),
    );
  }

  private readAdjacentPage(appName: string, position: ScrollPosition): Observable<Action> {
    const { moduleId, window, count } = this.list();
    if (moduleId === undefined || window.pending !== position) return EMPTY;
    const read = (page: number) => this.api.getPaginatedPosts(appName, moduleId, page * PAGE_SIZE, PAGE_SIZE);
    const { page } = adjacentPage(window, position);

    return read(page).pipe(
      switchMap((paginatedResponse) => {
        const shift = paginatedResponse.count - count;
        if (!shift) return of(ActivityFeedApiActions.fetchPaginationSuccess({ paginatedResponse }));

        // The number of posts in the feed has changed, so the fetched page no longer adjoins the loaded page. Fetches
        // the two pages around the user's scroll position instead.
        const first = Math.max(0, (position === 'top' ? page : page - 1) + Math.trunc(shift / PAGE_SIZE));
        const pageAt = (index: number) => (index === page ? of(paginatedResponse) : read(index));
        return forkJoin([pageAt(first), pageAt(first + 1)]).pipe(
          map((pages) => ActivityFeedApiActions.fetchShiftedPagesSuccess({ first, pages })),
        );
      }),
    );
  }
}

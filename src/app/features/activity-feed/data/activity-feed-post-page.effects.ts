import { inject, Injectable } from '@angular/core';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { DELAYS } from '@core/util/streams/delays';
import { stagger } from '@core/util/streams/stagger';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, forkJoin, map, mergeMap, of, switchMap, takeUntil, type Observable } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import { ActivityFeedApiActions, ActivityFeedPostPageActions } from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import type { CommentMessage, FeedModuleSettings } from './feed-post.model';
import { FeedWritesService } from './feed-writes.service';

@Injectable()
export class ActivityFeedPostPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ActivityFeedApiService);
  private readonly writes = inject(FeedWritesService);
  private readonly page = inject(Store).selectSignal(activityFeedFeature.selectPostPageState);

  readonly fetchData$ = createEffect(() =>
    readLive({
      on: [ActivityFeedPostPageActions.enterPage],
      until: [ActivityFeedPostPageActions.leavePage],
      changes: ({ postId }) =>
        this.commentMessages(postId).pipe(
          filter(({ action }) => action === 'create'),
          // Staggers the reloads of all clients that show this post. There are only a few of them, so short delays are
          // enough.
          stagger(DELAYS.fewClients),
        ),
      read: (ids, appName) => this.readPage(ids, appName),
      // After new comments, refetches only the post, because comments don't change the module's settings.
      reload: (ids, appName, comments) =>
        this.readPage(ids, appName, comments.length > 0 ? this.page().module : undefined),
      failure: ActivityFeedApiActions.fetchPostPageFailure,
      suppressErrorToast: true,
    }),
  );

  readonly listenForCommentUpdates$ = this.whilePageIsOpen(({ postId }) =>
    this.commentMessages(postId).pipe(
      mergeMap(({ action, data: { id, likes } }) =>
        action === 'update' && id && likes
          ? [ActivityFeedPostPageActions.realtimeCommentUpdate({ commentId: id, likes })]
          : [],
      ),
    ),
  );

  readonly navigateBack$ = this.whilePageIsOpen(({ moduleId, postId }) =>
    this.actions$.pipe(
      ofType(ActivityFeedApiActions.deletePostSuccess, ActivityFeedApiActions.hideAuthorPostsSuccess),
      filter((action) =>
        'postId' in action ? action.postId === postId : action.authorId === this.page().post?.author?.id,
      ),
      map(() =>
        NavigationActions.goToAppModule({
          urlSegments: [moduleId, MODULE_ROUTE_PATHS.feed],
          // The browser's Back button must not open the deleted or hidden post.
          extras: { replaceUrl: true },
        }),
      ),
    ),
  );

  private readPage(ids: { moduleId: number; postId: number }, appName: string, loadedModule?: FeedModuleSettings) {
    const post = this.api.getPost(appName, ids.postId, ids.moduleId);
    const module = loadedModule ? of(loadedModule) : this.api.getFeedModule(appName, ids.moduleId);
    return this.writes.readUpToDate(forkJoin({ post, module })).pipe(map(ActivityFeedApiActions.fetchPostPageSuccess));
  }

  private commentMessages(postId: number) {
    return this.ably
      .getTopicStream<CommentMessage>('feedpostcomment')
      .pipe(filter(({ data }) => data.feed_post === postId));
  }

  private whilePageIsOpen(effect: (ids: { moduleId: number; postId: number }) => Observable<Action>) {
    const leavePage$ = this.actions$.pipe(ofType(ActivityFeedPostPageActions.leavePage));
    return createEffect(() =>
      this.actions$.pipe(
        ofType(ActivityFeedPostPageActions.enterPage),
        switchMap((ids) => effect(ids).pipe(takeUntil(leavePage$))),
      ),
    );
  }
}

import { inject, Injectable } from '@angular/core';
import { readLive } from '@core/loading/read-live';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { spreadOut } from '@core/streams/spread-out';
import { WAITS } from '@core/streams/waits';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, forkJoin, map, mergeMap, switchMap, takeUntil, type Observable } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import { ActivityFeedApiActions, ActivityFeedPostPageActions } from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import type { CommentMessage } from './feed-post.model';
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
          // Few people look at one post.
          spreadOut(WAITS.alone),
        ),
      read: ({ moduleId, postId }, appName) =>
        this.writes
          .upToDate(
            forkJoin({
              post: this.api.getPost(appName, postId, moduleId),
              module: this.api.getFeedModule(appName, moduleId),
            }),
          )
          .pipe(map(ActivityFeedApiActions.fetchPostPageSuccess)),
      failure: ActivityFeedApiActions.fetchPostPageFailure,
      quiet: true,
    }),
  );

  readonly listenForCommentUpdates$ = this.whileOpen(({ postId }) =>
    this.commentMessages(postId).pipe(
      mergeMap(({ action, data: { id, likes } }) =>
        action === 'update' && id && likes
          ? [ActivityFeedPostPageActions.realtimeCommentUpdate({ commentId: id, likes })]
          : [],
      ),
    ),
  );

  readonly navigateBack$ = this.whileOpen(({ moduleId, postId }) =>
    this.actions$.pipe(
      ofType(ActivityFeedApiActions.deletePostSuccess, ActivityFeedApiActions.hideAuthorPostsSuccess),
      filter((action) =>
        'postId' in action ? action.postId === postId : action.authorId === this.page().post?.author?.id,
      ),
      map(() =>
        NavigationActions.goToAppModule({
          urlSegments: [moduleId, MODULE_ROUTE_PATHS.feed],
          // Back must not lead to a post that is gone.
          extras: { replaceUrl: true },
        }),
      ),
    ),
  );

  private commentMessages(postId: number) {
    return this.ably
      .getTopicStream<CommentMessage>('feedpostcomment')
      .pipe(filter(({ data }) => data.feed_post === postId));
  }

  private whileOpen(effect: (ids: { moduleId: number; postId: number }) => Observable<Action>) {
    const left$ = this.actions$.pipe(ofType(ActivityFeedPostPageActions.leavePage));
    return createEffect(() =>
      this.actions$.pipe(
        ofType(ActivityFeedPostPageActions.enterPage),
        switchMap((ids) => effect(ids).pipe(takeUntil(left$))),
      ),
    );
  }
}

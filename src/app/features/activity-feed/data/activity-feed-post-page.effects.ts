import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '@core/realtime/coalesce-reloads';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { catchError, filter, forkJoin, map, mergeMap, startWith, switchMap, takeUntil, type Observable } from 'rxjs';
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
  private readonly appName = injectAppName();
  private readonly page = inject(Store).selectSignal(activityFeedFeature.selectPostPageState);
  private readonly writes = inject(FeedWritesService);

  readonly fetchData$ = this.whileOpen(({ moduleId, postId }) =>
    this.actions$.pipe(
      ofType(ActivityFeedPostPageActions.realtimeNewComment),
      startWith(undefined),
      coalesceReloads(
        () =>
          forkJoin({
            post: this.api.getPost(this.appName(), postId, moduleId),
            module: this.api.getFeedModule(this.appName(), moduleId),
          }).pipe(
            map(ActivityFeedApiActions.fetchPostPageSuccess),
            // A failed reload must not take the reader away from the post.
            catchError((error: unknown) =>
              this.page().post ? [] : [ActivityFeedApiActions.fetchPostPageFailure({ error })],
            ),
          ),
        AUDIENCE_RELOAD_GAP_MS,
      ),
    ),
  );

  readonly listenForCommentUpdates$ = this.whileOpen(({ postId }) =>
    this.ably.getTopicStream<CommentMessage>('feedpostcomment').pipe(
      filter(({ data }) => data.feed_post === postId),
      mergeMap(({ action, data: { id, likes } }): Action[] => {
        if (action === 'create') return [ActivityFeedPostPageActions.realtimeNewComment()];
        return action === 'update' && id && likes
          ? [ActivityFeedPostPageActions.realtimeCommentUpdate({ commentId: id, likes })]
          : [];
      }),
    ),
  );

  readonly navigateBack$ = this.whileOpen(({ moduleId, postId }) =>
    this.actions$.pipe(
      ofType(ActivityFeedApiActions.deletePostSuccess, ActivityFeedApiActions.hideAuthorPostsSuccess),
      filter((action) =>
        'postId' in action ? action.postId === postId : action.authorId === this.page().post?.author.id,
      ),
      map(() => NavigationActions.goToAppModule({ urlSegments: [moduleId, MODULE_ROUTE_PATHS.feed] })),
    ),
  );

  readonly likeComment$ = createEffect(() =>
    this.writes.asPerson((userId) =>
      this.actions$.pipe(
        ofType(ActivityFeedPostPageActions.toggleCommentLike),
        exhaustMapBy(
          ({ comment }) => comment.id,
          ({ comment: { id: commentId, likes } }) => {
            const liked = !likes.includes(userId);
            return this.api[liked ? 'likeComment' : 'unlikeComment'](this.appName(), commentId).pipe(
              map(() => ActivityFeedApiActions.commentToggleLikeSuccess({ commentId, userId, liked })),
              this.writes.onFailure(ActivityFeedApiActions.commentToggleLikeFailure({ commentId })),
            );
          },
        ),
      ),
    ),
  );

  readonly deleteComment$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedPostPageActions.deleteComment),
      exhaustMapBy(
        ({ comment }) => comment.id,
        ({ comment }) =>
          this.api.deleteComment(this.appName(), comment.id).pipe(
            map(() => ActivityFeedApiActions.deleteCommentSuccess({ commentId: comment.id })),
            this.writes.onFailure(),
          ),
      ),
    ),
  );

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

import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { concatMap, EMPTY, map, mergeMap, switchMap, tap } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import {
  ActivityFeedActions,
  ActivityFeedApiActions,
  ActivityFeedEditPostModalActions,
  ActivityFeedPostModalActions,
} from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import { draftToHtml } from './comment-draft';
import type { PostMessage } from './feed-post.model';
import { FeedWritesService } from './feed-writes.service';

/** What is done to a post from either page. */
@Injectable()
export class ActivityFeedPostEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ActivityFeedApiService);
  private readonly appName = injectAppName();
  private readonly store = inject(Store);
  private readonly toast = inject(ToastService);
  private readonly writes = inject(FeedWritesService);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly listenForPostUpdates$ = createEffect(() =>
    this.store.select(activityFeedFeature.selectModuleId).pipe(
      switchMap((moduleId) => (moduleId === undefined ? EMPTY : this.ably.getTopicStream<PostMessage>('feedpost'))),
      mergeMap(({ action, data: { id, likes, text } }) =>
        action === 'update' && id ? [ActivityFeedActions.realtimePostUpdate({ postId: id, likes, text })] : [],
      ),
    ),
  );

  readonly submitPost$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedPostModalActions.submit),
      mergeMap(({ moduleId, post, submissionId }) =>
        this.api.submitPost(this.appName(), moduleId, post).pipe(
          map(() => ActivityFeedApiActions.submitPostSuccess({ submissionId })),
          this.writes.onFailure(ActivityFeedApiActions.submitPostFailure({ submissionId })),
        ),
      ),
    ),
  );

  readonly submitEditPost$ = createEffect(() =>
    this.writes.asPerson(() =>
      this.actions$.pipe(
        ofType(ActivityFeedEditPostModalActions.submit),
        concatMap(({ moduleId, postId, text, submissionId }) =>
          this.api.editPost(this.appName(), moduleId, postId, { text }).pipe(
            map(() => ActivityFeedApiActions.editPostSuccess({ submissionId, postId, text })),
            this.writes.onFailure(ActivityFeedApiActions.editPostFailure({ submissionId })),
          ),
        ),
      ),
    ),
  );

  readonly deletePost$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedActions.deletePost),
      exhaustMapBy(
        ({ postId }) => postId,
        ({ postId }) =>
          this.api.deletePost(this.appName(), postId).pipe(
            map(() => ActivityFeedApiActions.deletePostSuccess({ postId })),
            this.writes.onFailure(),
          ),
      ),
    ),
  );

  readonly togglePostLike$ = createEffect(() =>
    this.writes.asPerson((userId) =>
      this.actions$.pipe(
        ofType(ActivityFeedActions.togglePostLike),
        exhaustMapBy(
          ({ post }) => post.id,
          ({ post: { id: postId, likes } }) => {
            const liked = !likes.includes(userId);
            return this.api[liked ? 'likePost' : 'unlikePost'](this.appName(), postId).pipe(
              map(() => ActivityFeedApiActions.postToggleLikeSuccess({ postId, userId, liked })),
              this.writes.onFailure(ActivityFeedApiActions.postToggleLikeFailure({ postId })),
            );
          },
        ),
      ),
    ),
  );

  readonly submitComment$ = createEffect(() =>
    this.writes.asPerson((userId) =>
      this.actions$.pipe(
        ofType(ActivityFeedActions.submitComment),
        concatMap(({ postId, draft, parentId }) => {
          const text = draftToHtml(draft);
          const comment$ = parentId
            ? this.api.replyToComment(this.appName(), parentId, text, userId, postId)
            : this.api.postComment(this.appName(), postId, text);
          return comment$.pipe(
            map((comment) => ActivityFeedApiActions.submitCommentSuccess({ postId, comment, parentId })),
            this.writes.onFailure(ActivityFeedApiActions.submitCommentFailure({ postId, draft, parentId })),
          );
        }),
      ),
    ),
  );

  readonly reportPost$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ActivityFeedActions.reportPostAction),
        mergeMap(({ postId, action }) =>
          this.api.reportPost(this.appName(), postId, action).pipe(
            tap(() => this.toast.success('ACTIVITY_FEED_TOAST_REPORTED')),
            this.writes.onFailure(),
          ),
        ),
      ),
    { dispatch: false },
  );

  readonly hideAuthor$ = createEffect(() =>
    this.writes.asPerson(() => {
      // The person's record lags behind a hide until it has been read again.
      const justHidden: number[] = [];
      return this.actions$.pipe(
        ofType(ActivityFeedActions.hideAuthorPosts),
        concatMap(({ authorId }) => {
          const appName = this.appName();
          const hidden = new Set([...(this.person()?.mute_feedposts_from ?? []), ...justHidden]);
          return this.api.hidePostsFromAuthor(appName, authorId, [...hidden]).pipe(
            tap(() => justHidden.push(authorId)),
            mergeMap(() => [
              ActivityFeedApiActions.hideAuthorPostsSuccess({ authorId }),
              AuthenticationActions.refreshAuthenticatedPerson({ appName }),
            ]),
            this.writes.onFailure(),
          );
        }),
      );
    }),
  );
}

import { inject, Injectable } from '@angular/core';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { write } from '@core/writing/write';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, ignoreElements, map, mergeMap, switchMap, tap } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import {
  ActivityFeedActions,
  ActivityFeedApiActions,
  ActivityFeedEditPostModalActions,
  ActivityFeedPostModalActions,
  ActivityFeedPostPageActions,
} from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import { draftToHtml } from './comment-draft';
import type { PostMessage } from './feed-post.model';

/** What is done to posts and their comments, here and elsewhere. */
@Injectable()
export class ActivityFeedPostEffects {
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ActivityFeedApiService);
  private readonly store = inject(Store);
  private readonly toast = inject(ToastService);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  /** The person's record lags behind a hide until it has been read again. */
  private readonly justHidden = injectPersonalMap<number, true>('posts just hidden');

  readonly listenForPostUpdates$ = createEffect(() =>
    this.store.select(activityFeedFeature.selectModuleId).pipe(
      switchMap((moduleId) => (moduleId === undefined ? EMPTY : this.ably.getTopicStream<PostMessage>('feedpost'))),
      mergeMap(({ action, data: { id, likes, text } }) =>
        action === 'update' && id ? [ActivityFeedActions.realtimePostUpdate({ postId: id, likes, text })] : [],
      ),
    ),
  );

  readonly submitPost$ = createEffect(() =>
    write({
      on: [ActivityFeedPostModalActions.submit],
      key: ({ submissionId }) => submissionId,
      send: ({ moduleId, post, submissionId }, appName) =>
        this.api
          .submitPost(appName, moduleId, post)
          .pipe(map(() => ActivityFeedApiActions.submitPostSuccess({ submissionId }))),
      failure: (_, { submissionId }) => ActivityFeedApiActions.submitPostFailure({ submissionId }),
    }),
  );

  readonly submitEditPost$ = createEffect(() =>
    write({
      on: [ActivityFeedEditPostModalActions.submit],
      key: ({ postId }) => postId,
      inTurn: true,
      send: ({ moduleId, postId, text, submissionId }, appName) =>
        this.api
          .editPost(appName, moduleId, postId, { text })
          .pipe(map(() => ActivityFeedApiActions.editPostSuccess({ submissionId, postId, text }))),
      failure: (_, { submissionId }) => ActivityFeedApiActions.editPostFailure({ submissionId }),
    }),
  );

  readonly deletePost$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.deletePost],
      key: ({ postId }) => postId,
      send: ({ postId }, appName) =>
        this.api.deletePost(appName, postId).pipe(map(() => ActivityFeedApiActions.deletePostSuccess({ postId }))),
    }),
  );

  readonly togglePostLike$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.togglePostLike],
      key: ({ post }) => post.id,
      send: ({ post: { id: postId, likes } }, appName) => {
        const userId = this.personId();
        const liked = !likes.includes(userId);
        return this.api[liked ? 'likePost' : 'unlikePost'](appName, postId).pipe(
          map(() => ActivityFeedApiActions.postToggleLikeSuccess({ postId, userId, liked })),
        );
      },
      failure: (_, { post }) => ActivityFeedApiActions.postToggleLikeFailure({ postId: post.id }),
    }),
  );

  readonly submitComment$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.submitComment],
      key: ({ postId }) => postId,
      inTurn: true,
      send: ({ postId, draft, parentId }, appName) => {
        const text = draftToHtml(draft);
        const comment$ = parentId
          ? this.api.replyToComment(appName, parentId, text, this.personId(), postId)
          : this.api.postComment(appName, postId, text);
        return comment$.pipe(
          map((comment) => ActivityFeedApiActions.submitCommentSuccess({ postId, comment, parentId })),
        );
      },
      failure: (_, { postId, draft, parentId }) =>
        ActivityFeedApiActions.submitCommentFailure({ postId, draft, parentId }),
    }),
  );

  readonly likeComment$ = createEffect(() =>
    write({
      on: [ActivityFeedPostPageActions.toggleCommentLike],
      key: ({ comment }) => comment.id,
      send: ({ comment: { id: commentId, likes } }, appName) => {
        const userId = this.personId();
        const liked = !likes.includes(userId);
        return this.api[liked ? 'likeComment' : 'unlikeComment'](appName, commentId).pipe(
          map(() => ActivityFeedApiActions.commentToggleLikeSuccess({ commentId, userId, liked })),
        );
      },
      failure: (_, { comment }) => ActivityFeedApiActions.commentToggleLikeFailure({ commentId: comment.id }),
    }),
  );

  readonly deleteComment$ = createEffect(() =>
    write({
      on: [ActivityFeedPostPageActions.deleteComment],
      key: ({ comment }) => comment.id,
      send: ({ comment: { id: commentId } }, appName) =>
        this.api
          .deleteComment(appName, commentId)
          .pipe(map(() => ActivityFeedApiActions.deleteCommentSuccess({ commentId }))),
    }),
  );

  readonly reportPost$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.reportPostAction],
      key: ({ postId }) => postId,
      send: ({ postId, action }, appName) =>
        this.api.reportPost(appName, postId, action).pipe(
          tap(() => this.toast.success('ACTIVITY_FEED_TOAST_REPORTED')),
          ignoreElements(),
        ),
    }),
  );

  readonly hideAuthor$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.hideAuthorPosts],
      inTurn: 'if changed',
      send: ({ authorId }, appName) => {
        const hidden = new Set([...(this.person()?.mute_feedposts_from ?? []), ...this.justHidden.keys()]);
        return this.api.hidePostsFromAuthor(appName, authorId, [...hidden]).pipe(
          tap(() => this.justHidden.set(authorId, true)),
          mergeMap(() => [
            ActivityFeedApiActions.hideAuthorPostsSuccess({ authorId }),
            AuthenticationActions.refreshAuthenticatedPerson({ appName }),
          ]),
        );
      },
    }),
  );

  private personId(): number {
    const person = this.person();
    if (!person) throw new Error('Nobody is logged in.');
    return person.id;
  }
}

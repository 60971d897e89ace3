import { inject, Injectable } from '@angular/core';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { ReliableSender } from '@core/data/writing/reliable-sender.service';
import { write } from '@core/data/writing/write';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { UnsentTextService } from '@core/overlays/notifications/unsent-text.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, ignoreElements, map, mergeMap, switchMap, tap, type Observable } from 'rxjs';
import { ActivityFeedApiService } from './activity-feed-api.service';
import {
  ActivityFeedActions,
  ActivityFeedApiActions,
  ActivityFeedEditPostModalActions,
  ActivityFeedListActions,
  ActivityFeedPostModalActions,
  ActivityFeedPostPageActions,
} from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import { commentToHtml, injectCommentDrafts, isThreadInView, threadIdOf, type ThreadId } from './comment-drafts';
import type { FeedComment, FeedPost, PostMessage } from './feed-post.model';
import { FeedWritesService } from './feed-writes.service';

/**
 * If the response to a new post is lost, the app looks for that post among this many of the newest posts, because other
 * users may have posted in the meantime.
 */
const POSTS_TO_SEARCH = 30;

/** Sends the user's changes to posts and comments, and applies other people's changes to posts. */
@Injectable()
export class ActivityFeedPostEffects {
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ActivityFeedApiService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly drafts = injectCommentDrafts();
  private readonly store = inject(Store);
  private readonly toast = inject(ToastService);
  private readonly unsentTextWarning = inject(UnsentTextService);
  private readonly reliableSender = inject(ReliableSender);
  private readonly writes = inject(FeedWritesService);
  private readonly list = this.store.selectSignal(activityFeedFeature.selectListState);
  private readonly page = this.store.selectSignal(activityFeedFeature.selectPostPageState);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly listenForPostUpdates$ = createEffect(() =>
    this.store.select(activityFeedFeature.selectModuleId).pipe(
      switchMap((moduleId) => (moduleId === undefined ? EMPTY : this.ably.getTopicStream<PostMessage>('feedpost'))),
      mergeMap(({ action, data: { id, likes, text } }) => {
        if (id && action === 'update') return [ActivityFeedActions.realtimePostUpdate({ postId: id, likes, text })];
        return id && action === 'delete' ? [ActivityFeedActions.realtimePostDeletion({ postId: id })] : [];
      }),
    ),
  );

  readonly submitPost$ = createEffect(() =>
    write({
      on: [ActivityFeedPostModalActions.submit],
      key: ({ submissionId }) => submissionId,
      send: ({ moduleId, post, submissionId }, appName) => {
        const toAction = () => ActivityFeedApiActions.submitPostSuccess({ submissionId });
        return this.reliableSender.send(
          JSON.stringify([moduleId, post]),
          this.api.submitPost(appName, moduleId, post).pipe(map(toAction)),
          this.findPost(appName, moduleId, post.text).pipe(map((storedPost) => storedPost && toAction())),
        );
      },
      failure: (_, { submissionId }) => ActivityFeedApiActions.submitPostFailure({ submissionId }),
    }),
  );

  readonly submitEditPost$ = createEffect(() =>
    write({
      on: [ActivityFeedEditPostModalActions.submit],
      key: ({ postId }) => `edit ${postId}`,
      queue: this.writes,
      enqueue: true,
      send: ({ moduleId, postId, text, submissionId }, appName) => {
        const toAction = () => ActivityFeedApiActions.editPostSuccess({ submissionId, postId, text });
        return this.reliableSender.send(
          JSON.stringify([postId, text]),
          this.api.editPost(appName, moduleId, postId, { text }).pipe(map(toAction)),
          this.api
            .getPost(appName, postId, moduleId)
            .pipe(map((post) => (post.text === text ? toAction() : undefined))),
        );
      },
      failure: (_, { submissionId }) => ActivityFeedApiActions.editPostFailure({ submissionId }),
    }),
  );

  readonly deletePost$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.deletePost],
      key: ({ postId }) => `delete ${postId}`,
      queue: this.writes,
      send: ({ postId }, appName) =>
        this.api.deletePost(appName, postId).pipe(map(() => ActivityFeedApiActions.deletePostSuccess({ postId }))),
    }),
  );

  readonly togglePostLike$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.togglePostLike],
      key: ({ post }) => `like ${post.id}`,
      queue: this.writes,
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
      key: ({ postId }) => `comment on ${postId}`,
      queue: this.writes,
      enqueue: true,
      send: (submitted, appName) => {
        const { postId, thread, comment: sent, parentId, target } = submitted;
        const text = this.toHtml(thread, sent.text);
        const comment$ = parentId
          ? this.api.replyToComment(appName, parentId, text, this.personId(), postId)
          : this.api.postComment(appName, postId, text);
        const stored$ = this.api
          .getPost(appName, postId, target.moduleId)
          .pipe(
            map((post) =>
              this.drafts.findCopy(thread, sent, this.ownCommentsIn(thread, post), (draftText) =>
                this.toHtml(thread, draftText),
              ),
            ),
          );
        return this.drafts.deliver(thread, sent, comment$, stored$).pipe(
          tap({ error: (error: unknown) => this.reportUnsentComment(submitted, error) }),
          map((comment) => ActivityFeedApiActions.submitCommentSuccess({ postId, comment, parentId })),
        );
      },
      failure: (_, { parentId }) => ActivityFeedApiActions.submitCommentFailure({ parentId }),
      suppressErrorToast: true,
    }),
  );

  readonly dismissUnsentWarning$ = createSideEffect(
    [ActivityFeedApiActions.fetchPostPageSuccess, ActivityFeedPostPageActions.replyCommentClick],
    () => {
      const { post, replyingToId } = this.page();
      if (post) this.unsentTextWarning.dismiss(`in thread ${threadIdOf(post.id, replyingToId)}`);
    },
  );

  readonly settleDrafts$ = createSideEffect(
    [ActivityFeedApiActions.getActivityFeedPageDataSuccess, ActivityFeedApiActions.fetchPostPageSuccess],
    (action) => {
      for (const post of 'post' in action ? [action.post] : action.posts.results) {
        for (const thread of new Set(post.comments?.map(({ parent_comment }) => threadIdOf(post.id, parent_comment))))
          this.drafts.removeStored(thread, this.ownCommentsIn(thread, post), (text) => this.toHtml(thread, text));
      }
    },
  );

  readonly likeComment$ = createEffect(() =>
    write({
      on: [ActivityFeedPostPageActions.toggleCommentLike],
      key: ({ comment }) => `like comment ${comment.id}`,
      queue: this.writes,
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
      key: ({ comment }) => `delete comment ${comment.id}`,
      queue: this.writes,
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

  /**
   * First refetches the user's record with the current list of hidden authors, because the request replaces the whole
   * list. The list in the store may lack authors whom the user has hidden since it was loaded.
   */
  readonly hideAuthor$ = createEffect(() =>
    write({
      on: [ActivityFeedActions.hideAuthorPosts],
      enqueue: 'if changed',
      send: ({ authorId }, appName) =>
        this.authenticationApi.getAuthenticatedPerson(appName).pipe(
          switchMap(({ mute_feedposts_from }) => this.api.hidePostsFromAuthor(appName, authorId, mute_feedposts_from)),
          mergeMap(() => [
            ActivityFeedApiActions.hideAuthorPostsSuccess({ authorId }),
            AuthenticationActions.refreshAuthenticatedPerson({ appName }),
          ]),
        ),
    }),
  );

  private toHtml(thread: ThreadId, comment: string): string {
    return commentToHtml(comment, this.drafts.peopleOf(thread));
  }

  private findPost(appName: string, moduleId: number, text: string): Observable<FeedPost | undefined> {
    const { newestCreated } = this.list();
    return this.api
      .getPaginatedPosts(appName, moduleId, 0, POSTS_TO_SEARCH)
      .pipe(
        map(({ results }) =>
          results.find(
            (post) => post.created > newestCreated && post.author?.id === this.personId() && (post.text ?? '') === text,
          ),
        ),
      );
  }

  private reportUnsentComment(
    { postId, thread, parentId, target }: ReturnType<typeof ActivityFeedActions.submitComment>,
    error: unknown,
  ): void {
    if (isThreadInView(thread)) {
      this.toast.errorUnlessShown(error);
      return;
    }
    this.unsentTextWarning.show(`in thread ${thread}`, {
      to: target.author,
      texts: () => this.drafts.failedMessages(thread).map(({ text }) => text),
      action: ActivityFeedListActions.clickPost({ moduleId: target.moduleId, postId, parentId }),
    });
  }

  private ownCommentsIn(thread: ThreadId, { id, comments = [] }: FeedPost): FeedComment[] {
    return comments.filter(
      ({ author, parent_comment }) => author?.id === this.person()?.id && threadIdOf(id, parent_comment) === thread,
    );
  }

  private personId(): number {
    const person = this.person();
    if (!person) throw new Error('Nobody is logged in.');
    return person.id;
  }
}

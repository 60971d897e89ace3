import { createReducer, on } from '@ngrx/store';
import { ActivityFeedActions, ActivityFeedApiActions, ActivityFeedPostPageActions } from './activity-feed.actions';

/**
 * Likes and replies that the server has not confirmed yet. They stay pending when the user closes the post or the list.
 */
interface PendingWritesState {
  postLikesInProgress: number[];
  commentLikesInProgress: number[];
  /** Contains the parent comment's id once for each pending reply. */
  repliesInProgress: number[];
}

const initialState: PendingWritesState = {
  postLikesInProgress: [],
  commentLikesInProgress: [],
  repliesInProgress: [],
};

function withoutOne(ids: number[], id: number | undefined): number[] {
  return ids.filter((other, index) => other !== id || index !== ids.indexOf(other));
}

export const pendingWritesReducer = createReducer(
  initialState,
  on(ActivityFeedActions.submitComment, (state, { parentId }) => ({
    ...state,
    repliesInProgress: parentId ? [...state.repliesInProgress, parentId] : state.repliesInProgress,
  })),
  on(
    ActivityFeedApiActions.submitCommentSuccess,
    ActivityFeedApiActions.submitCommentFailure,
    (state, { parentId }) => ({ ...state, repliesInProgress: withoutOne(state.repliesInProgress, parentId) }),
  ),
  on(ActivityFeedActions.togglePostLike, (state, { post }) => ({
    ...state,
    postLikesInProgress: [...state.postLikesInProgress, post.id],
  })),
  on(
    ActivityFeedApiActions.postToggleLikeSuccess,
    ActivityFeedApiActions.postToggleLikeFailure,
    (state, { postId }) => ({
      ...state,
      postLikesInProgress: state.postLikesInProgress.filter((id) => id !== postId),
    }),
  ),
  on(ActivityFeedPostPageActions.toggleCommentLike, (state, { comment }) => ({
    ...state,
    commentLikesInProgress: [...state.commentLikesInProgress, comment.id],
  })),
  on(
    ActivityFeedApiActions.commentToggleLikeSuccess,
    ActivityFeedApiActions.commentToggleLikeFailure,
    (state, { commentId }) => ({
      ...state,
      commentLikesInProgress: state.commentLikesInProgress.filter((id) => id !== commentId),
    }),
  ),
);

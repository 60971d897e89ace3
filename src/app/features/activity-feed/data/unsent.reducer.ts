import { createReducer, on } from '@ngrx/store';
import { ActivityFeedActions, ActivityFeedApiActions, ActivityFeedPostPageActions } from './activity-feed.actions';
import { EMPTY_DRAFT, restoreDraft, type CommentDraft } from './comment-draft';

/** What the user has typed or tapped and the server has yet to take. It outlives a card and a page. */
interface UnsentState {
  /** By post id. */
  drafts: Partial<Record<number, CommentDraft>>;
  postLikesInProgress: number[];
  commentLikesInProgress: number[];
  /** The answered comment's id, once for each reply on its way. */
  repliesInProgress: number[];
}

const initialState: UnsentState = {
  drafts: {},
  postLikesInProgress: [],
  commentLikesInProgress: [],
  repliesInProgress: [],
};

function withoutOne(ids: number[], id: number | undefined): number[] {
  return ids.filter((other, index) => other !== id || index !== ids.indexOf(other));
}

export const unsentReducer = createReducer(
  initialState,
  on(ActivityFeedActions.typeComment, (state, { postId, draft }) => ({
    ...state,
    drafts: { ...state.drafts, [postId]: draft },
  })),
  on(ActivityFeedActions.submitComment, (state, { postId, draft, parentId }) => ({
    ...state,
    drafts: { ...state.drafts, [postId]: { ...EMPTY_DRAFT, tags: draft.tags } },
    repliesInProgress: parentId ? [...state.repliesInProgress, parentId] : state.repliesInProgress,
  })),
  on(ActivityFeedApiActions.submitCommentSuccess, (state, { parentId }) => ({
    ...state,
    repliesInProgress: withoutOne(state.repliesInProgress, parentId),
  })),
  on(ActivityFeedApiActions.submitCommentFailure, (state, { postId, draft, parentId }) => ({
    ...state,
    drafts: { ...state.drafts, [postId]: restoreDraft(draft, state.drafts[postId]) },
    repliesInProgress: withoutOne(state.repliesInProgress, parentId),
  })),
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

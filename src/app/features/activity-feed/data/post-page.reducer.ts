import { createReducer, on } from '@ngrx/store';
import {
  ActivityFeedActions,
  ActivityFeedApiActions,
  ActivityFeedListActions,
  ActivityFeedPostPageActions,
} from './activity-feed.actions';
import type { FeedComment, FeedModuleSettings, FeedPost } from './feed-post.model';
import { changeComment, withComment, withLike, withoutComment } from './post-changes';

interface ActivityFeedPostPageState {
  /** Absent while the page isn't open. */
  moduleId?: number;
  module?: FeedModuleSettings;
  post?: FeedPost;
  /** The comment to which the user is replying. Absent while the user is commenting on the post itself. */
  replyingToId?: FeedComment['id'];
}

const initialState: ActivityFeedPostPageState = {};

function changePost(state: ActivityFeedPostPageState, change: (post: FeedPost) => FeedPost, postId = state.post?.id) {
  return state.post && state.post.id === postId ? { ...state, post: change(state.post) } : state;
}

export const postPageReducer = createReducer(
  initialState,
  on(ActivityFeedPostPageActions.enterPage, (_, { moduleId }) => ({ moduleId })),
  on(ActivityFeedPostPageActions.leavePage, () => initialState),
  on(ActivityFeedApiActions.fetchPostPageSuccess, (state, { post, module }) => ({ ...state, post, module })),
  on(ActivityFeedPostPageActions.replyCommentClick, (state, { comment }) => ({ ...state, replyingToId: comment?.id })),
  // If the post is already open, only switches its text field: to a reply to the comment `parentId` or, without
  // `parentId`, to a comment on the post.
  on(ActivityFeedListActions.clickPost, (state, { postId, parentId }) =>
    state.post?.id === postId ? { ...state, replyingToId: parentId } : state,
  ),
  on(ActivityFeedActions.realtimePostUpdate, (state, { postId, likes, text }) =>
    changePost(state, (post) => ({ ...post, likes: likes ?? post.likes, text: text ?? post.text }), postId),
  ),
  on(ActivityFeedApiActions.editPostSuccess, (state, { postId, text }) =>
    changePost(state, (post) => ({ ...post, text }), postId),
  ),
  on(ActivityFeedApiActions.postToggleLikeSuccess, (state, { postId, userId, liked }) =>
    changePost(state, (post) => withLike(post, userId, liked), postId),
  ),
  on(ActivityFeedApiActions.submitCommentSuccess, (state, { postId, comment }) =>
    changePost(state, (post) => withComment(post, comment), postId),
  ),
  on(ActivityFeedApiActions.deleteCommentSuccess, (state, { commentId }) =>
    changePost(state, (post) => withoutComment(post, commentId)),
  ),
  on(ActivityFeedApiActions.commentToggleLikeSuccess, (state, { commentId, userId, liked }) =>
    changePost(state, (post) => changeComment(post, commentId, (comment) => withLike(comment, userId, liked))),
  ),
  on(ActivityFeedPostPageActions.realtimeCommentUpdate, (state, { commentId, likes }) =>
    changePost(state, (post) => changeComment(post, commentId, (comment) => ({ ...comment, likes }))),
  ),
);

import type { LoadStatus } from '@core/data/loading/load-status';
import {
  changeRows,
  createPageWindow,
  withLoadedPage,
  withFailedPage,
  withRequestedPage,
  type PageWindow,
} from '@core/data/paging/page-window';
import { createReducer, on } from '@ngrx/store';
import { ActivityFeedActions, ActivityFeedApiActions, ActivityFeedListActions } from './activity-feed.actions';
import type { FeedModuleSettings, FeedPost } from './feed-post.model';
import { withComment, withLike } from './post-changes';

const MAX_PAGES = 2;

/** Each of these actions makes the list reload from the newest post. */
export const LIST_RESTARTS = [
  ActivityFeedListActions.viewNewPosts,
  ActivityFeedApiActions.submitPostSuccess,
  ActivityFeedApiActions.deletePostSuccess,
  ActivityFeedApiActions.hideAuthorPostsSuccess,
] as const;

interface ActivityFeedListState {
  /** Absent while the page isn't open. */
  moduleId?: number;
  module?: FeedModuleSettings;
  status: LoadStatus;
  window: PageWindow<FeedPost>;
  /** The number of posts in the feed when the loaded pages were fetched. */
  count: number;
  /** Creation time of the post that was the newest when the list was loaded. */
  newestCreated: string;
  /** The ids of posts that other people have created since the list was loaded. */
  newPosts: number[];
}

const initialState: ActivityFeedListState = {
  status: 'loading',
  window: createPageWindow(),
  count: 0,
  newestCreated: '',
  newPosts: [],
};

function changePost(state: ActivityFeedListState, postId: number, change: (post: FeedPost) => FeedPost | []) {
  // Returns the same state if the post isn't loaded, so that nothing is rendered again. Most realtime messages are
  // about posts that aren't loaded.
  if (!state.window.pages.some(({ results }) => results.some(({ id }) => id === postId))) return state;
  const window = changeRows(state.window, (posts) =>
    posts.flatMap((post) => (post.id === postId ? change(post) : post)),
  );
  return { ...state, window };
}

export const listReducer = createReducer(
  initialState,
  on(ActivityFeedListActions.enterPage, (_, { moduleId, first }) => ({
    ...initialState,
    moduleId,
    window: createPageWindow(undefined, first),
  })),
  on(ActivityFeedListActions.leavePage, () => initialState),
  on(...LIST_RESTARTS, ({ moduleId }) => ({ ...initialState, moduleId })),
  on(
    ActivityFeedApiActions.getActivityFeedPageDataSuccess,
    (state, { module, posts, first, newestPost }): ActivityFeedListState => ({
      ...state,
      module,
      status: 'loaded',
      window: createPageWindow(posts, first),
      count: posts.count,
      newestCreated: newestPost?.created ?? '',
    }),
  ),
  on(ActivityFeedApiActions.getActivityFeedPageDataFailure, (state): ActivityFeedListState => ({
    ...state,
    status: 'failed',
  })),
  on(ActivityFeedApiActions.refreshPostsSuccess, (state, { posts, isStart, isEnd }) => {
    // Removes a loaded post that is missing from the response, but only if the response covers the post's creation
    // time. Otherwise, the post may still exist.
    const newest = posts[0]?.created ?? '';
    const oldest = posts.at(-1)?.created ?? '';
    const isInFetchedRange = ({ created }: FeedPost) => (isStart || created <= newest) && (isEnd || created > oldest);
    const refresh = (post: FeedPost) => posts.find(({ id }) => id === post.id) ?? (isInFetchedRange(post) ? [] : post);
    return { ...state, window: changeRows(state.window, (currentPosts) => currentPosts.flatMap(refresh)) };
  }),
  on(ActivityFeedListActions.scrollTo, (state, { position }) => ({
    ...state,
    window: withRequestedPage(state.window, position),
  })),
  on(ActivityFeedApiActions.fetchPaginationSuccess, (state, { paginatedResponse }) => ({
    ...state,
    window: withLoadedPage(state.window, paginatedResponse, MAX_PAGES),
  })),
  on(ActivityFeedApiActions.fetchShiftedPagesSuccess, (state, { first, pages }) => ({
    ...state,
    window: { first, pages },
    count: pages[0].count,
  })),
  on(ActivityFeedApiActions.fetchPaginationFailure, (state) => ({
    ...state,
    window: withFailedPage(state.window),
  })),
  on(ActivityFeedListActions.realtimePostCreation, (state, { postId }) =>
    state.newPosts.includes(postId) ? state : { ...state, newPosts: [...state.newPosts, postId] },
  ),
  on(ActivityFeedActions.realtimePostUpdate, (state, { postId, likes, text }) =>
    changePost(state, postId, (post) => ({ ...post, likes: likes ?? post.likes, text: text ?? post.text })),
  ),
  on(ActivityFeedActions.realtimePostDeletion, (state, { postId }) => ({
    ...changePost(state, postId, () => []),
    newPosts: state.newPosts.filter((id) => id !== postId),
  })),
  on(ActivityFeedApiActions.editPostSuccess, (state, { postId, text }) =>
    changePost(state, postId, (post) => ({ ...post, text })),
  ),
  on(ActivityFeedApiActions.postToggleLikeSuccess, (state, { postId, userId, liked }) =>
    changePost(state, postId, (post) => withLike(post, userId, liked)),
  ),
  on(ActivityFeedApiActions.submitCommentSuccess, (state, { postId, comment }) =>
    changePost(state, postId, (post) => withComment(post, comment)),
  ),
);

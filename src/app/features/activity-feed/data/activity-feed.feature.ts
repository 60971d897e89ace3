import { windowRows } from '@core/data/paging/page-window';
import { combineReducers, createFeature, createSelector } from '@ngrx/store';
import { listReducer } from './list.reducer';
import { pendingWritesReducer } from './pending-writes.reducer';
import { postPageReducer } from './post-page.reducer';

const reducer = combineReducers({
  listState: listReducer,
  postPageState: postPageReducer,
  pendingWrites: pendingWritesReducer,
});

export const activityFeedFeature = createFeature({
  name: 'activityFeed',
  reducer,
  extraSelectors: ({ selectListState, selectPostPageState }) => ({
    selectModuleId: createSelector(
      selectListState,
      selectPostPageState,
      (list, page) => list.moduleId ?? page.moduleId,
    ),
    selectListView: createSelector(selectListState, ({ status, module, window, newPosts }) => ({
      status,
      module,
      window,
      posts: windowRows(window, ({ id }) => id),
      hasNewPosts: newPosts.length > 0,
    })),
    selectPostPageView: createSelector(selectPostPageState, ({ post, module, replyingToId }) => ({
      post,
      module,
      replyingToId,
      // `undefined` if the user isn't replying to a comment, or if that comment has been deleted.
      replyingToComment: post?.comments?.find(({ id }) => id === replyingToId),
    })),
  }),
});

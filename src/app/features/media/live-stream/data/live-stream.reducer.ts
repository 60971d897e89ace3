import { initialListState, listLoaded, listSearched, loadFailed, refreshStarted } from '@core/data/loading/list-state';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { LiveStreamApiActions, LiveStreamListPageActions } from './live-stream.actions';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

const initialState = initialListState<LiveStream>();

export const liveStreamFeature = createFeature({
  name: 'liveStream',
  reducer: createReducer(
    initialState,
    on(LiveStreamListPageActions.enterPage, LiveStreamListPageActions.leavePage, () => initialState),
    on(LiveStreamListPageActions.refreshPageData, refreshStarted),
    on(LiveStreamListPageActions.submitSearch, listSearched),
    on(LiveStreamApiActions.getLiveStreamsPageDataSuccess, (state, { liveStreams, liveStreamModule }) =>
      listLoaded(
        state,
        [...new Set(liveStreamModule.streams)].flatMap((id) => liveStreams.filter((stream) => stream.id === id)),
      ),
    ),
    on(LiveStreamApiActions.getLiveStreamsPageDataFailure, loadFailed),
  ),
  extraSelectors: ({ selectStatus, selectRows, selectSearchTerm }) => ({
    selectListView: createSelector(selectStatus, selectRows, selectSearchTerm, (status, rows, term) => {
      const streams = filterItemsByTerm(rows, term, ['title']);
      return {
        status,
        active: streams.filter((stream) => stream.status === StreamStatusEnum.Active),
        idle: streams.filter((stream) => stream.status === StreamStatusEnum.Idle),
      };
    }),
  }),
});

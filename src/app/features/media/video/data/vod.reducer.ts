import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { VodActions } from './vod.actions';
import type { ActiveVideo, VodModule } from './vod.model';

interface VodState {
  module: VodModule | null;
  status: LoadStatus;
  /** Set only while the video's page is open. */
  video: ActiveVideo | null;
  isSearching: boolean;
}

const initialState: VodState = { module: null, status: 'loading', video: null, isSearching: false };

function withLike(state: VodState, videoId: number, liked: boolean): VodState {
  if (state.video?.video.id !== videoId || state.video.video.liked === liked) return state;
  const { video } = state.video;
  const like_count = Math.max(0, video.like_count + (liked ? 1 : -1));
  return { ...state, video: { ...state.video, video: { ...video, liked, like_count } } };
}

export const vodFeature = createFeature({
  name: 'vod',
  reducer: createReducer(
    initialState,
    on(VodActions.getVODModule, (state): VodState => ({ ...initialState, video: state.video })),
    on(VodActions.getVODModuleSuccess, (state, { module }): VodState => ({ ...state, module, status: 'loaded' })),
    on(VodActions.getVODModuleFailure, (state): VodState => ({ ...state, status: 'failed' })),
    on(VodActions.searchActive, (state, { active }): VodState => ({ ...state, isSearching: active })),
    on(VodActions.getVideoPlaybackTokens, VodActions.leaveVideoPage, (state): VodState => ({ ...state, video: null })),
    on(VodActions.getVideoPlaybackTokensSuccess, (state, { video, playbackTokens }): VodState => ({
      ...state,
      video: { video, playbackTokens },
    })),
    on(VodActions.likeVideoSuccess, (state, { videoId }) => withLike(state, videoId, true)),
    on(VodActions.unlikeVideoSuccess, (state, { videoId }) => withLike(state, videoId, false)),
  ),
});

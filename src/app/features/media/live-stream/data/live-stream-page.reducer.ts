import { createFeature, createReducer, on } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';

interface LiveStreamPageState {
  stream: LiveStream | undefined;
  /** `null` if the request has failed, `undefined` while it is pending. */
  tokens: PlaybackTokens | null | undefined;
}

const initialState: LiveStreamPageState = { stream: undefined, tokens: undefined };

export const liveStreamPageFeature = createFeature({
  name: 'liveStreamPage',
  reducer: createReducer(
    initialState,
    on(LiveStreamPageActions.enterPage, LiveStreamPageActions.leavePage, () => initialState),
    on(LiveStreamApiActions.getLiveStreamSuccess, (state, { stream }) => ({ ...state, stream })),
    on(LiveStreamPageActions.streamChanged, (state, { stream }) => ({
      stream,
      // Drops the tokens when the broadcast becomes a replay or is live again, because a broadcast and its replay have
      // different tokens.
      tokens: state.stream?.complete === stream.complete ? state.tokens : undefined,
    })),
    on(LiveStreamApiActions.getPlaybackTokensSuccess, (state, { tokens }) => ({ ...state, tokens })),
    on(LiveStreamApiActions.getPlaybackTokensFailure, (state) => ({ ...state, tokens: state.tokens ?? null })),
  ),
});

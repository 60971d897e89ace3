import { createFeature, createReducer, on } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';
import { goesLive, newestTokens } from './stream-tokens';

interface LiveStreamPageState {
  stream: LiveStream | undefined;
  tokens: PlaybackTokens | undefined;
  /** Tokens for the player are on their way. */
  awaitsTokens: boolean;
}

const initialState: LiveStreamPageState = { stream: undefined, tokens: undefined, awaitsTokens: true };

export const liveStreamPageFeature = createFeature({
  name: 'liveStreamPage',
  reducer: createReducer(
    initialState,
    on(LiveStreamPageActions.enterPage, LiveStreamPageActions.leavePage, () => initialState),
    on(LiveStreamApiActions.getLiveStreamSuccess, (state, { stream }) => ({ ...state, stream })),
    on(LiveStreamPageActions.streamChanged, (state, { stream }) =>
      goesLive(state.stream, stream) ? { stream, tokens: undefined, awaitsTokens: true } : { ...state, stream },
    ),
    on(LiveStreamApiActions.getPlaybackTokensSuccess, (state, { tokens }) => ({
      ...state,
      tokens: newestTokens(state.tokens, tokens),
      awaitsTokens: false,
    })),
    on(LiveStreamApiActions.getPlaybackTokensFailure, (state) => ({ ...state, awaitsTokens: false })),
  ),
});

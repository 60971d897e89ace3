import { createFeature, createReducer, on } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';
import { goesLive, newestTokens } from './stream-tokens';

interface LiveStreamPageState {
  stream: LiveStream | undefined;
  tokens: PlaybackTokens | undefined;
}

const initialState: LiveStreamPageState = { stream: undefined, tokens: undefined };

export const liveStreamPageFeature = createFeature({
  name: 'liveStreamPage',
  reducer: createReducer(
    initialState,
    on(LiveStreamPageActions.enterPage, LiveStreamPageActions.leavePage, () => initialState),
    on(LiveStreamApiActions.getLiveStreamSuccess, (state, { stream }) => ({ ...state, stream })),
    on(LiveStreamPageActions.streamChanged, ({ stream: before, tokens }, { stream }) => ({
      stream,
      tokens: goesLive(before, stream) ? undefined : tokens,
    })),
    on(LiveStreamApiActions.getPlaybackTokensSuccess, (state, { tokens }) => ({
      ...state,
      tokens: newestTokens(state.tokens, tokens),
    })),
  ),
});

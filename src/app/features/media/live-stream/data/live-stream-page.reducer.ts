import { createFeature, createReducer, on } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';
import { goesLive, hasBegun, newestTokens } from './stream-tokens';

interface LiveStreamPageState {
  stream: LiveStream | undefined;
  tokens: PlaybackTokens | undefined;
  /** There is something to play. A broadcast that breaks off keeps its player. */
  hasBegun: boolean;
  /** Tokens for the player are on their way. */
  awaitsTokens: boolean;
}

const initialState: LiveStreamPageState = { stream: undefined, hasBegun: false, tokens: undefined, awaitsTokens: true };

export const liveStreamPageFeature = createFeature({
  name: 'liveStreamPage',
  reducer: createReducer(
    initialState,
    on(LiveStreamPageActions.enterPage, LiveStreamPageActions.leavePage, () => initialState),
    on(LiveStreamApiActions.getLiveStreamSuccess, (state, { stream }) => ({
      ...state,
      stream,
      hasBegun: hasBegun(stream),
    })),
    on(LiveStreamPageActions.streamChanged, (state, { stream }) => {
      // Whoever comes back late finds it over already.
      const begins = goesLive(state.stream, stream) || (!state.hasBegun && hasBegun(stream));
      return {
        ...state,
        ...(begins && { tokens: undefined, awaitsTokens: true }),
        stream,
        hasBegun: state.hasBegun || hasBegun(stream),
      };
    }),
    on(LiveStreamApiActions.getPlaybackTokensSuccess, (state, { tokens }) => ({
      ...state,
      tokens: newestTokens(state.tokens, tokens),
      awaitsTokens: false,
    })),
    on(LiveStreamApiActions.getPlaybackTokensFailure, (state) => ({ ...state, awaitsTokens: false })),
  ),
});

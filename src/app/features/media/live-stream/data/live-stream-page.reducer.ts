import { createFeature, createReducer, on } from '@ngrx/store';
import type { PlaybackTokens } from '../../video/data/video.model';
import { LiveStreamApiActions, LiveStreamPageActions } from './live-stream.actions';
import type { LiveStream } from './live-stream.model';
import { goesLive, hasBegun, newestTokens } from './stream-tokens';

interface LiveStreamPageState {
  stream: LiveStream | undefined;
  tokens: PlaybackTokens | undefined;
  /** How often a broadcast has begun, or gone on after a break. Until the next one, it keeps its player. */
  broadcasts: number;
  /** Tokens for the player are on their way. */
  awaitsTokens: boolean;
}

const initialState: LiveStreamPageState = { stream: undefined, broadcasts: 0, tokens: undefined, awaitsTokens: true };

export const liveStreamPageFeature = createFeature({
  name: 'liveStreamPage',
  reducer: createReducer(
    initialState,
    on(LiveStreamPageActions.enterPage, LiveStreamPageActions.leavePage, () => initialState),
    on(LiveStreamApiActions.getLiveStreamSuccess, (state, { stream }) => ({
      ...state,
      stream,
      broadcasts: hasBegun(stream) ? 1 : 0,
    })),
    on(LiveStreamPageActions.streamChanged, (state, { stream }) => {
      const isFirst = !state.broadcasts && hasBegun(stream);
      // Whoever comes back late finds it over already, and needs what plays the replay. Or it goes on after all.
      const needsOthers = stream.complete ? isFirst : state.stream?.complete;
      return {
        ...state,
        ...(needsOthers && { tokens: undefined, awaitsTokens: true }),
        stream,
        broadcasts: state.broadcasts + (isFirst || goesLive(state.stream, stream) ? 1 : 0),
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

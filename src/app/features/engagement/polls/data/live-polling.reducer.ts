import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { answerStored, initialLivePollState, livePollLoaded, proxyVotesStored } from './live-poll';
import { LivepollingApiActions, LivePollingLandingPageActions, LivePollPageActions } from './live-polling.actions';
import type { LivePollingModuleSettings } from './poll.model';

const livePollPage = createReducer(
  initialLivePollState,
  on(LivePollPageActions.enterPage, () => initialLivePollState),
  on(LivepollingApiActions.getLivepollPageDataSuccess, livePollLoaded),
  on(LivepollingApiActions.submitPollSuccess, answerStored),
  on(LivepollingApiActions.submitProxyVotesSuccess, proxyVotesStored),
);

interface LandingPageState {
  status: LoadStatus;
  /**
   * The settings of each module. The key is the module's id. Kept after the page closes, so that the next visit
   * redirects to the live poll immediately.
   */
  livePollingModules: Partial<Record<number, LivePollingModuleSettings>>;
}

const initialLandingPage: LandingPageState = { status: 'loading', livePollingModules: {} };

const landingPage = createReducer(
  initialLandingPage,
  on(LivePollingLandingPageActions.enterPage, (state) => ({ ...state, status: 'loading' })),
  on(
    LivepollingApiActions.getLivepollingLandingPageDataSuccess,
    (state, { livePollingModuleId, livePollingModule }) => ({
      // If the module has a live poll, the page shows a spinner until it redirects.
      status: livePollingModule.livepollgroup ? 'loading' : 'loaded',
      livePollingModules: { ...state.livePollingModules, [livePollingModuleId]: livePollingModule },
    }),
  ),
  on(LivepollingApiActions.getLivepollingLandingPageDataFailure, loadFailed),
);

const reducer = combineReducers({ livePollPage, landingPage });

export const livePollingFeature = createFeature({
  name: 'livePolling',
  reducer,
  extraSelectors: ({ selectLivePollPage }) => ({
    selectTitle: createSelector(selectLivePollPage, ({ item }) => item?.pollGroup?.title),
  }),
});

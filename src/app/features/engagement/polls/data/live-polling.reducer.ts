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
  /** By module id. They outlast the page, so that at the next visit the user is sent on to the live poll at once. */
  livePollingModules: Partial<Record<number, LivePollingModuleSettings>>;
}

const initialLandingPage: LandingPageState = { status: 'loading', livePollingModules: {} };

const landingPage = createReducer(
  initialLandingPage,
  on(LivePollingLandingPageActions.enterPage, (state) => ({ ...state, status: 'loading' })),
  on(
    LivepollingApiActions.getLivepollingLandingPageDataSuccess,
    (state, { livePollingModuleId, livePollingModule }) => ({
      // A module with a live poll shows nothing itself: its user is about to be sent on.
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

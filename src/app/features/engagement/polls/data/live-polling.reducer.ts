import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { initialLivePollState, withLoadedLivePoll, withStoredAnswer, withStoredProxyVotes } from './live-poll';
import { LivepollingApiActions, LivePollingLandingPageActions, LivePollPageActions } from './live-polling.actions';
import type { LivePollingModuleSettings } from './poll.model';

const livePollPage = createReducer(
  initialLivePollState,
  on(LivePollPageActions.enterPage, () => initialLivePollState),
  on(LivepollingApiActions.getLivepollPageDataSuccess, withLoadedLivePoll),
  on(LivepollingApiActions.submitPollSuccess, withStoredAnswer),
  on(LivepollingApiActions.submitProxyVotesSuccess, withStoredProxyVotes),
);

interface LandingPageState {
  status: LoadStatus;
  /**
   * The settings of each module. The key is the module's id. Kept after the user leaves the page, so that the next
   * visit redirects to the live poll immediately.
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

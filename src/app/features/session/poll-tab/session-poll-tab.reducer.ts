import { loadFailed } from '@core/data/loading/list-state';
import {
  initialLivePollState,
  withLoadedLivePoll,
  withStoredAnswer,
  withStoredProxyVotes,
} from '@features/engagement/polls/data/live-poll';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionPollTabActions, AgendaSessionPollTabApiActions } from './session-poll-tab.actions';

export const sessionPollTabFeature = createFeature({
  name: 'sessionPollTab',
  reducer: createReducer(
    initialLivePollState,
    on(
      AgendaSessionActions.enterPage,
      AgendaSessionActions.leavePage,
      AgendaSessionPollTabActions.initialiseComponent,
      () => initialLivePollState,
    ),
    on(AgendaSessionPollTabApiActions.getPollDataSuccess, withLoadedLivePoll),
    on(AgendaSessionPollTabApiActions.getPollDataFailure, loadFailed),
    on(AgendaSessionPollTabApiActions.submitPollSuccess, withStoredAnswer),
    on(AgendaSessionPollTabApiActions.submitProxyVotesSuccess, withStoredProxyVotes),
  ),
});

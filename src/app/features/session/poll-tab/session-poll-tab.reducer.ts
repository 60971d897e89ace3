import { loadFailed } from '@core/data/loading/list-state';
import {
  answerStored,
  initialLivePollState,
  livePollLoaded,
  proxyVotesStored,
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
    on(AgendaSessionPollTabApiActions.getPollDataSuccess, livePollLoaded),
    on(AgendaSessionPollTabApiActions.getPollDataFailure, loadFailed),
    on(AgendaSessionPollTabApiActions.submitPollSuccess, answerStored),
    on(AgendaSessionPollTabApiActions.submitProxyVotesSuccess, proxyVotesStored),
  ),
});

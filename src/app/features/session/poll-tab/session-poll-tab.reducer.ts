import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { loadFailed } from '@core/loading/list-state';
import {
  answerEnded,
  answerSent,
  answerStored,
  initialLivePollState,
  livePollLoaded,
  proxyVotesEnded,
  proxyVotesSent,
  proxyVotesStored,
} from '@features/engagement/polls/data/live-poll';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionPollTabActions, AgendaSessionPollTabApiActions } from './session-poll-tab.actions';

export const sessionPollTabFeature = createFeature({
  name: 'sessionPollTab',
  reducer: createReducer(
    initialLivePollState,
    on(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, ...LOGIN_ENDED, () => initialLivePollState),
    on(AgendaSessionPollTabActions.initialiseComponent, (state) => (state.item ? state : initialLivePollState)),
    on(AgendaSessionPollTabApiActions.getPollDataSuccess, livePollLoaded),
    on(AgendaSessionPollTabApiActions.getPollDataFailure, loadFailed),
    on(AgendaSessionPollTabActions.submitPoll, answerSent),
    on(AgendaSessionPollTabApiActions.submitPollSuccess, answerStored),
    on(AgendaSessionPollTabApiActions.submitPollFailure, answerEnded),
    on(AgendaSessionPollTabActions.submitProxyVotes, proxyVotesSent),
    on(AgendaSessionPollTabApiActions.submitProxyVotesSuccess, proxyVotesStored),
    on(AgendaSessionPollTabApiActions.submitProxyVotesFailure, proxyVotesEnded),
  ),
});

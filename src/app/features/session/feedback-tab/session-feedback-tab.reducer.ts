import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import {
  startSurvey,
  stepSurvey,
  SurveyStepEnum,
  withStoredSurveyAnswer,
  type SurveyRun,
} from '@features/engagement/surveys/data/survey-run';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionFeedbackTabActions, AgendaSessionFeedbackTabApiActions } from './session-feedback-tab.actions';

interface FeedbackTabState {
  status: LoadStatus;
  /**
   * The survey and the user's progress in it. It is kept until the user leaves the session, so that switching tabs
   * loses nothing.
   */
  run: SurveyRun | null;
}

const initialState: FeedbackTabState = { status: 'loading', run: null };

function advance<Value>(
  state: FeedbackTabState,
  change: (run: SurveyRun, value: Value) => SurveyRun,
  value: Value,
): FeedbackTabState {
  return state.run ? { ...state, run: change(state.run, value) } : state;
}

export const sessionFeedbackTabFeature = createFeature({
  name: 'sessionFeedbackTab',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, () => initialState),
    on(AgendaSessionFeedbackTabActions.initialiseComponent, (state, { pollGroupId }) =>
      state.run?.pollGroupDetail.id === pollGroupId ? state : initialState,
    ),
    on(AgendaSessionFeedbackTabApiActions.fetchSurveyDataSuccess, (_, data) => ({
      status: 'loaded',
      run: startSurvey(data),
    })),
    on(AgendaSessionFeedbackTabApiActions.fetchSurveyDataFailure, loadFailed),
    on(AgendaSessionFeedbackTabActions.nextPoll, (state) => advance(state, stepSurvey, SurveyStepEnum.Next)),
    on(AgendaSessionFeedbackTabActions.previousPoll, (state) => advance(state, stepSurvey, SurveyStepEnum.Prev)),
    on(AgendaSessionFeedbackTabApiActions.submitPollSuccess, (state, answer) =>
      advance(state, withStoredSurveyAnswer, answer),
    ),
  ),
});

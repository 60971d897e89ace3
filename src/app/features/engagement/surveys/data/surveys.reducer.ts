import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import {
  initialListState,
  listLoaded,
  listSearched,
  loadFailed,
  refreshStarted,
  type ListState,
} from '@core/data/loading/list-state';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type { PollGroup, PollGroupSummary, PollResponse } from '../../polls/data/poll.model';
import { personalSurveys, withProgress } from './survey-progress';
import { startSurvey, stepSurvey, SurveyStepEnum, withStoredSurveyAnswer, type SurveyRun } from './survey-run';
import {
  PersonalSurveysListPageActions,
  SurveyCompletePageActions,
  SurveysApiActions,
  SurveysListPageActions,
  SurveysPageActions,
} from './surveys.actions';

interface SurveysListState extends ListState<PollGroupSummary> {
  pollResponses: PollResponse[];
}

const initialList: SurveysListState = { ...initialListState(), pollResponses: [] };

/** The state of the module's list and of the personal list, whose pages are never open simultaneously. */
const list = createReducer(
  initialList,
  on(SurveysListPageActions.enterPage, PersonalSurveysListPageActions.enterPage, () => initialList),
  on(SurveysListPageActions.refreshPageData, PersonalSurveysListPageActions.refreshPageData, refreshStarted),
  on(SurveysListPageActions.submitSearch, PersonalSurveysListPageActions.submitSearch, listSearched),
  on(
    SurveysApiActions.getSurveysListPageDataSuccess,
    SurveysApiActions.getPersonalSurveysListPageDataSuccess,
    (state, { pollGroups, pollResponses }) => listLoaded({ ...state, pollResponses }, pollGroups),
  ),
  on(
    SurveysApiActions.getSurveysListPageDataFailure,
    SurveysApiActions.getPersonalSurveysListPageDataFailure,
    loadFailed,
  ),
);

const run = createReducer<SurveyRun | null>(
  null,
  on(SurveysPageActions.enterPage, SurveysPageActions.leavePage, () => null),
  on(SurveysApiActions.getSurveyPageDataSuccess, (state, data) => startSurvey(data, state)),
  on(SurveysPageActions.nextPoll, (state) => state && stepSurvey(state, SurveyStepEnum.Next)),
  on(SurveysPageActions.previousPoll, (state) => state && stepSurvey(state, SurveyStepEnum.Prev)),
  on(SurveysApiActions.submitPollSuccess, (state, answer) => state && withStoredSurveyAnswer(state, answer)),
);

const completedSurvey = createReducer<PollGroup | null>(
  null,
  on(SurveyCompletePageActions.enterPage, SurveyCompletePageActions.leavePage, () => null),
  on(SurveysApiActions.getSurveyCompletePageDataSuccess, (_, { pollGroupDetail }) => pollGroupDetail),
);

function listView({ status, searchTerm, pollResponses }: SurveysListState, pollGroups: PollGroupSummary[]) {
  return {
    status,
    isEmpty: pollGroups.length === 0,
    surveys: withProgress(filterItemsByTerm(pollGroups, searchTerm, ['title']), pollResponses),
  };
}

const reducer = combineReducers({ list, run, completedSurvey });

export const surveysFeature = createFeature({
  name: 'surveys',
  reducer,
  extraSelectors: ({ selectList, selectRun, selectCompletedSurvey }) => ({
    selectListView: createSelector(selectList, (state) => listView(state, state.rows)),
    selectPersonalListView: createSelector(
      selectList,
      AuthenticationSelectors.selectAuthenticatedPerson,
      (state, person) => ({
        ...listView(state, personalSurveys(state.rows, state.pollResponses, person?.id)),
        canEmail: !!person && state.pollResponses.length > 0,
      }),
    ),
    selectSurveyTitle: createSelector(
      selectRun,
      selectCompletedSurvey,
      (state, completed) => (state?.pollGroupDetail ?? completed)?.title,
    ),
  }),
});

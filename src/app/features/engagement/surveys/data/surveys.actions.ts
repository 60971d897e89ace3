import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type {
  PollGroup,
  PollGroupSummary,
  PollResponse,
  PollSubmission,
  StoredAnswer,
} from '../../polls/data/poll.model';
import type { SurveyData } from './survey-run';

interface ListData {
  pollGroups: PollGroupSummary[];
  pollResponses: PollResponse[];
}

export const SurveysListPageActions = createActionGroup({
  source: 'Surveys List Page',
  events: {
    'Enter Page': props<{ surveyModuleId: number }>(),
    'Leave Page': emptyProps(),
    'Refresh Page Data': props<{ surveyModuleId: number }>(),
    'Select Survey': props<{ pollGroup: PollGroupSummary }>(),
    'Submit Search': props<{ searchTerm: string }>(),
  },
});

export const PersonalSurveysListPageActions = createActionGroup({
  source: 'Personal Surveys List Page',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Refresh Page Data': emptyProps(),
    'Select Survey': props<{ pollGroup: PollGroupSummary }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Email Surveys': emptyProps(),
  },
});

export const SurveysPageActions = createActionGroup({
  source: 'Surveys Page',
  events: {
    'Enter Page': props<{ pollGroupId: number }>(),
    'Leave Page': emptyProps(),
    'Submit Poll': props<{ submission: PollSubmission }>(),
    'Previous Poll': emptyProps(),
    'Next Poll': emptyProps(),
    /** The user has pressed "Previous" on the first item. */
    'Back Out': emptyProps(),
  },
});

export const SurveyCompletePageActions = createActionGroup({
  source: 'Survey Complete Page',
  events: {
    'Enter Page': props<{ pollGroupId: number }>(),
    'Leave Page': emptyProps(),
    'Navigate Continue': emptyProps(),
  },
});

export const SurveysApiActions = createActionGroup({
  source: 'Surveys Api',
  events: {
    'Submit Poll Success': props<StoredAnswer>(),
    'Email Surveys Success': emptyProps(),
    'Email Surveys Failure': props<{ error: unknown }>(),
    'Get Surveys List Page Data Success': props<ListData>(),
    'Get Surveys List Page Data Failure': props<{ error: unknown }>(),
    'Get Personal Surveys List Page Data Success': props<ListData>(),
    'Get Personal Surveys List Page Data Failure': props<{ error: unknown }>(),
    'Get Survey Page Data Success': props<SurveyData>(),
    'Get Survey Page Data Failure': props<{ error: unknown }>(),
    'Get Survey Complete Page Data Success': props<{ pollGroupDetail: PollGroup }>(),
    'Get Survey Complete Page Data Failure': props<{ error: unknown }>(),
  },
});

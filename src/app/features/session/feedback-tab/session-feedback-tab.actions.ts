import type { PollSubmission, StoredAnswer } from '@features/engagement/polls/data/poll.model';
import type { SurveyData } from '@features/engagement/surveys/data/survey-run';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const AgendaSessionFeedbackTabActions = createActionGroup({
  source: 'Agenda Session Feedback Tab',
  events: {
    'Initialise Component': props<{ pollGroupId: number }>(),
    'Next Poll': emptyProps(),
    'Previous Poll': emptyProps(),
    'Submit Poll': props<{ submission: PollSubmission }>(),
  },
});

export const AgendaSessionFeedbackTabApiActions = createActionGroup({
  source: 'Agenda Session Feedback Tab Api',
  events: {
    'Fetch Survey Data Success': props<SurveyData>(),
    'Fetch Survey Data Failure': props<{ error: unknown }>(),
    'Submit Poll Success': props<StoredAnswer>(),
  },
});

import { inject, Injectable } from '@angular/core';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readLatest } from '@core/loading/read-latest';
import { submitAnswers } from '@features/engagement/polls/data/poll-writes';
import { SurveysApiService } from '@features/engagement/surveys/data/surveys-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map } from 'rxjs';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionFeedbackTabActions, AgendaSessionFeedbackTabApiActions } from './session-feedback-tab.actions';
import { sessionFeedbackTabFeature } from './session-feedback-tab.reducer';

@Injectable()
export class AgendaSessionFeedbackTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(SurveysApiService);
  private readonly run = inject(Store).selectSignal(sessionFeedbackTabFeature.selectRun);

  readonly fetchSurveyData$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionFeedbackTabActions.initialiseComponent],
      until: [AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, ...LOGIN_ENDED],
      read: ({ pollGroupId }, appName) =>
        this.run()
          ? EMPTY
          : this.api
              .getSurvey(appName, pollGroupId)
              .pipe(map(AgendaSessionFeedbackTabApiActions.fetchSurveyDataSuccess)),
      failure: AgendaSessionFeedbackTabApiActions.fetchSurveyDataFailure,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionFeedbackTabActions.submitPoll),
      submitAnswers(AgendaSessionFeedbackTabApiActions),
    ),
  );
}

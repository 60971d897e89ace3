import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { LivePollingSurveysApiService } from '@features/engagement/polls/data/live-polling-surveys-api.service';
import { PollAnswerQueue } from '@features/engagement/polls/data/poll-answer-queue.service';
import { SurveysApiService } from '@features/engagement/surveys/data/surveys-api.service';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map } from 'rxjs';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionFeedbackTabActions, AgendaSessionFeedbackTabApiActions } from './session-feedback-tab.actions';
import { sessionFeedbackTabFeature } from './session-feedback-tab.reducer';

@Injectable()
export class AgendaSessionFeedbackTabEffects {
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly api = inject(SurveysApiService);
  private readonly session = inject(Store).selectSignal(sessionPageFeature.selectSession);
  private readonly surveyRun = inject(Store).selectSignal(sessionFeedbackTabFeature.selectRun);

  readonly fetchSurveyData$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionFeedbackTabActions.initialiseComponent],
      until: [AgendaSessionActions.enterPage, AgendaSessionActions.leavePage],
      read: ({ pollGroupId }, appName) =>
        this.surveyRun()?.pollGroupDetail.id === pollGroupId
          ? EMPTY
          : this.api
              .getSurvey(appName, pollGroupId, this.session()?.id)
              .pipe(map(AgendaSessionFeedbackTabApiActions.fetchSurveyDataSuccess)),
      failure: AgendaSessionFeedbackTabApiActions.fetchSurveyDataFailure,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    write({
      on: [AgendaSessionFeedbackTabActions.submitPoll],
      ...this.answerQueue.surveyRules,
      send: ({ submission }, appName) =>
        this.answersApi
          .submitPoll(appName, submission)
          .pipe(map((isFinal) => AgendaSessionFeedbackTabApiActions.submitPollSuccess({ submission, isFinal }))),
    }),
  );
}

import { inject, Injectable } from '@angular/core';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { ActionsUtilityService } from '@core/navigation/event-triggers/actions-utility.service';
import { ObserversUtilityService } from '@core/navigation/event-triggers/observers-utility.service';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { RouterSelectors } from '@core/routing/router.selectors';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { distinctUntilChanged, filter, forkJoin, map } from 'rxjs';
import { LivePollingSurveysApiService } from '../../polls/data/live-polling-surveys-api.service';
import { PollAnswerQueue } from '../../polls/data/poll-answer-queue.service';
import { pollContextOf } from '../../polls/data/poll-context';
import { PollTriggersService } from '../../polls/data/poll-triggers.service';
import { isSurveyComplete } from './survey-run';
import { SurveysApiService } from './surveys-api.service';
import { SurveysFacadeService } from './surveys-facade.service';
import { SurveysApiActions, SurveysPageActions } from './surveys.actions';

export const SURVEY_ROUTE_PATHS = { complete: 'complete' } as const;

@Injectable()
export class SurveyPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly api = inject(SurveysApiService);
  private readonly eventActions = inject(ActionsUtilityService);
  private readonly history = inject(NavigationHistoryService);
  private readonly observers = inject(ObserversUtilityService);
  private readonly surveys = inject(SurveysFacadeService);
  private readonly triggers = inject(PollTriggersService);
  private readonly queryParams = inject(Store).selectSignal(RouterSelectors.selectQueryParams);
  private readonly sessionId = () => pollContextOf({ ...this.queryParams() }).objectId;

  readonly loadSurveyPageData$ = createEffect(() =>
    readLive({
      on: [SurveysPageActions.enterPage],
      until: [SurveysPageActions.leavePage],
      isUnannounced: true,
      read: ({ pollGroupId }, appName) =>
        forkJoin([
          this.api.getSurvey(appName, pollGroupId, this.sessionId()),
          this.eventActions.fetchActions(appName),
          this.observers.fetchObservers(appName),
        ]).pipe(map(([survey]) => SurveysApiActions.getSurveyPageDataSuccess(survey))),
      reload: ({ pollGroupId }, appName) =>
        this.api
          .getSurvey(appName, pollGroupId, this.sessionId())
          .pipe(map(SurveysApiActions.getSurveyPageDataSuccess)),
      failure: SurveysApiActions.getSurveyPageDataFailure,
      suppressErrorToast: true,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    write({
      on: [SurveysPageActions.submitPoll],
      ...this.answerQueue.surveyRules,
      send: ({ submission }, appName) =>
        this.answersApi
          .submitPoll(appName, submission)
          .pipe(map((isFinal) => SurveysApiActions.submitPollSuccess({ submission, isFinal }))),
    }),
  );

  /**
   * Opens the completion page, which replaces the survey in the browser's history. Otherwise, the Back button would
   * restart the survey.
   */
  readonly complete$ = createEffect(() =>
    this.surveys.getSurveyRun().pipe(
      map((run) => (run && isSurveyComplete(run) ? run.pollGroupDetail.id : undefined)),
      distinctUntilChanged(),
      filter((id) => id !== undefined),
      map((id) =>
        NavigationActions.goToAppPage({
          urlSegments: [ROUTE_PATHS.poll, id, SURVEY_ROUTE_PATHS.complete],
          extras: { replaceUrl: true },
        }),
      ),
    ),
  );

  readonly backOut$ = createEffect(() =>
    this.actions$.pipe(ofType(SurveysPageActions.backOut), this.history.backOrHome()),
  );

  readonly sendSurveyPageViewAnalytics$ = createSideEffect([SurveysPageActions.enterPage], ({ pollGroupId }) =>
    this.analytics.viewPage('', pollGroupId),
  );

  readonly handleTriggers$ = createSideEffect([SurveysApiActions.submitPollSuccess], (answer) =>
    this.triggers.handleAnswer(answer),
  );
}

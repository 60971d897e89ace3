import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationHistoryActions } from '@core/navigation/history/navigation-history.actions';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map } from 'rxjs';
import { SurveysApiService } from './surveys-api.service';
import { SurveyCompletePageActions, SurveysApiActions } from './surveys.actions';

@Injectable()
export class SurveyCompletePageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(SurveysApiService);
  private readonly history = inject(NavigationHistoryService);

  readonly loadSurveyCompletePageData$ = createEffect(() =>
    readLatest({
      on: [SurveyCompletePageActions.enterPage],
      until: [SurveyCompletePageActions.leavePage],
      read: ({ pollGroupId }, appName) =>
        this.api
          .getPollGroupDetail(appName, pollGroupId)
          .pipe(map((pollGroupDetail) => SurveysApiActions.getSurveyCompletePageDataSuccess({ pollGroupDetail }))),
      failure: SurveysApiActions.getSurveyCompletePageDataFailure,
      suppressErrorToast: true,
    }),
  );

  /**
   * Records this page in the app's navigation history as soon as it has loaded. Otherwise, a quick tap on "Continue"
   * would go back one page too far.
   */
  readonly stampPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(SurveysApiActions.getSurveyCompletePageDataSuccess),
      map(() => NavigationHistoryActions.stamp()),
    ),
  );

  readonly navigateContinue$ = createEffect(() =>
    this.actions$.pipe(ofType(SurveyCompletePageActions.navigateContinue), this.history.backOrHome()),
  );
}

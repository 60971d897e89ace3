import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLive } from '@core/data/loading/read-live';
import { withMinimumDuration } from '@core/data/writing/with-minimum-duration';
import { write } from '@core/data/writing/write';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, forkJoin, ignoreElements, map, of, switchMap, tap } from 'rxjs';
import { LivePollingSurveysApiService } from '../../polls/data/live-polling-surveys-api.service';
import type { PollGroupSummary } from '../../polls/data/poll.model';
import { lastAnsweredSessionId } from './survey-progress';
import { SurveysApiService } from './surveys-api.service';
import { PersonalSurveysListPageActions, SurveysApiActions, SurveysListPageActions } from './surveys.actions';
import { surveysFeature } from './surveys.reducer';

@Injectable()
export class SurveyListsEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly api = inject(SurveysApiService);
  private readonly dialogs = inject(DialogService);
  private readonly store = inject(Store);
  private readonly toasts = inject(ToastService);
  private readonly list = this.store.selectSignal(surveysFeature.selectList);
  private readonly isAuthenticated = this.store.selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly loadSurveysListPageData$ = createEffect(() =>
    readLive({
      on: [SurveysListPageActions.enterPage, SurveysListPageActions.refreshPageData],
      until: [SurveysListPageActions.leavePage],
      isUnannounced: true,
      read: ({ surveyModuleId }, appName) =>
        forkJoin({
          surveyModule: this.api.getSurveyModule(appName, surveyModuleId),
          pollGroups: this.api.getPollGroupsForModule(appName, surveyModuleId),
          pollResponses: this.api.getPollResponses(appName),
        }).pipe(map(SurveysApiActions.getSurveysListPageDataSuccess)),
      failure: SurveysApiActions.getSurveysListPageDataFailure,
    }),
  );

  readonly loadPersonalSurveysListPageData$ = createEffect(() =>
    readLive({
      on: [PersonalSurveysListPageActions.enterPage, PersonalSurveysListPageActions.refreshPageData],
      until: [PersonalSurveysListPageActions.leavePage],
      isUnannounced: true,
      read: (_, appName) =>
        forkJoin({
          pollGroups: this.api.getPollGroups(appName),
          pollResponses: this.api.getPollResponses(appName),
        }).pipe(map(SurveysApiActions.getPersonalSurveysListPageDataSuccess)),
      failure: SurveysApiActions.getPersonalSurveysListPageDataFailure,
    }),
  );

  readonly navigateToSurvey$ = createEffect(() =>
    this.actions$.pipe(
      ofType(SurveysListPageActions.selectSurvey, PersonalSurveysListPageActions.selectSurvey),
      tap(({ pollGroup }) => this.analytics.clickItem('poll_list_item', pollGroup.id)),
      switchMap(({ type, pollGroup }) =>
        type === SurveysListPageActions.selectSurvey.type && pollGroup.login_required && !this.isAuthenticated()
          ? this.dialogs.showError({ message: 'SURVEY_MUST_LOGIN' }).pipe(ignoreElements())
          : of(
              NavigationActions.goToAppPage({
                urlSegments: [ROUTE_PATHS.poll, pollGroup.id],
                extras: {
                  // Only the personal list opens a survey in the session in which it was last answered. The module's
                  // list opens it without a session, even if a session has the same survey.
                  queryParams:
                    type === PersonalSurveysListPageActions.selectSurvey.type ? this.sessionParamsOf(pollGroup) : {},
                },
              }),
            ),
      ),
    ),
  );

  readonly emailSurveys$ = createEffect(() =>
    write({
      on: [PersonalSurveysListPageActions.emailSurveys],
      send: (_, appName) => {
        const person = this.person();
        if (!person) return EMPTY;
        return withMinimumDuration(this.answersApi.emailSurveys(appName, person.user)).pipe(
          tap(() => this.toasts.success('SURVEYS_EMAIL_TOAST', { translateParams: { email: person.email } })),
          map(() => SurveysApiActions.emailSurveysSuccess()),
        );
      },
      failure: SurveysApiActions.emailSurveysFailure,
    }),
  );

  /**
   * If the survey was last answered in a session, returns that session as query parameters, so that the user edits the
   * answers from that session.
   */
  private sessionParamsOf(pollGroup: PollGroupSummary): Params {
    const sessionId = lastAnsweredSessionId(pollGroup, this.list().pollResponses);
    return sessionId ? { sessionId, contentType: 'session' } : {};
  }
}

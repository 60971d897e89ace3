import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readLatest } from '@core/loading/read-latest';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, forkJoin, map, of, takeUntil, tap } from 'rxjs';
import { resultState, toSubmissionResult } from './code-submission';
import { GamificationApiService } from './gamification-api.service';
import { ChallengePageActions, GamificationApiActions } from './gamification.actions';

@Injectable()
export class ChallengePageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(GamificationApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly person = toSignal(this.authentication.getAuthenticatedPerson());

  readonly getChallengePageData$ = createEffect(() =>
    readLatest({
      on: [ChallengePageActions.enterPage],
      until: [ChallengePageActions.leavePage, ...LOGIN_ENDED],
      read: ({ challengeId }, appName) => {
        const person = this.person();
        return forkJoin({
          challenge: this.api.getChallenge(appName, challengeId),
          challengeAttempts: this.api.getChallengeAttempts(appName),
          challengeCompletions: person ? this.api.getChallengeCompletions(appName, person.user) : of(undefined),
        }).pipe(map(GamificationApiActions.getChallengePageDataSuccess));
      },
      failure: GamificationApiActions.getChallengePageDataFailure,
    }),
  );

  readonly sendViewChallengeAnalytics$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ChallengePageActions.enterPage),
        tap(({ challengeId }) => this.analytics.emit(this.analyticsOptions.viewPage('challenge', challengeId))),
      ),
    { dispatch: false },
  );

  readonly submitChallenge$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChallengePageActions.submitChallenge),
      exhaustMap(({ challengeId, answer }) =>
        toSubmissionResult(this.api.submitSingleChallenge(this.appName(), challengeId, answer)).pipe(
          map((response) => GamificationApiActions.submitChallengeAnswerSuccess({ response, challengeId })),
          takeUntil(this.authentication.loginEnded$),
        ),
      ),
    ),
  );

  readonly navigateToResponsePage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationApiActions.submitChallengeAnswerSuccess),
      map(({ response, challengeId }) =>
        NavigationActions.goToAppPage({
          urlSegments: [ROUTE_PATHS.response],
          // Merged, so that the module from whose list the user came travels on.
          extras: { state: resultState(response), queryParams: { challengeId }, queryParamsHandling: 'merge' },
        }),
      ),
    ),
  );
}

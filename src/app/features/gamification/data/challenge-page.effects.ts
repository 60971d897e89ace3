import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, forkJoin, map, of } from 'rxjs';
import { CodeResultService } from './code-result.service';
import { resultFromError, resultToState } from './code-submission';
import { GamificationApiService } from './gamification-api.service';
import { GAMIFICATION_ROUTE_PARAMS } from './gamification-paths';
import { ChallengePageActions, GamificationApiActions } from './gamification.actions';
import type { Challenge } from './gamification.model';
import { gamificationFeature } from './gamification.reducer';
import { LateOutcomeService } from './late-outcome.service';

@Injectable()
export class ChallengePageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(GamificationApiService);
  private readonly codeResults = inject(CodeResultService);
  private readonly challengeDetails = inject(Store).selectSignal(gamificationFeature.selectChallengeDetail);
  private readonly lateOutcomeService = inject(LateOutcomeService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly getChallengePageData$ = createEffect(() =>
    readLatest({
      on: [ChallengePageActions.enterPage],
      until: [ChallengePageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ challengeId }, appName) => {
        const person = this.person();
        return forkJoin({
          challenge: this.api.getChallenge(appName, challengeId),
          challengeAttempts: person ? this.api.getChallengeAttempts(appName) : this.api.getVisitorAttempts(appName),
          challengeCompletions: person ? this.api.getChallengeCompletions(appName, person.user) : of(undefined),
        }).pipe(map(GamificationApiActions.getChallengePageDataSuccess));
      },
      failure: GamificationApiActions.getChallengePageDataFailure,
    }),
  );

  readonly sendViewChallengeAnalytics$ = createSideEffect([ChallengePageActions.enterPage], ({ challengeId }) =>
    this.analytics.viewPage('challenge', challengeId),
  );

  readonly submitChallenge$ = createEffect(() =>
    write({
      on: [ChallengePageActions.submitChallenge],
      key: ({ challengeId }) => challengeId,
      canResend: true,
      send: ({ challengeId, answer }, appName) =>
        this.codeResults
          .getResult(
            appName,
            challengeId,
            this.api.submitSingleChallenge(appName, challengeId, answer, {
              isLimited: !!this.challengeDetails()[challengeId]?.attempts_limit,
            }),
            this.loadedChallenges(challengeId),
          )
          .pipe(map((response) => GamificationApiActions.submitChallengeAnswerSuccess({ response, challengeId }))),
      suppressErrorToast: true,
      failure: ({ error }, { challengeId }) =>
        GamificationApiActions.submitChallengeAnswerSuccess({ response: resultFromError(error), challengeId }),
    }),
  );

  readonly navigateToResponsePage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationApiActions.submitChallengeAnswerSuccess),
      filter(
        ({ response, challengeId }) =>
          !this.lateOutcomeService.showToastIfUserLeft(response, GAMIFICATION_ROUTE_PARAMS.challengeId, challengeId),
      ),
      map(({ response, challengeId }) =>
        NavigationActions.goToAppPage({
          urlSegments: [ROUTE_PATHS.response],
          // Keeps `moduleId` in the URL, because the response page links to the module's list.
          extras: { state: resultToState(response), queryParams: { challengeId }, queryParamsHandling: 'merge' },
        }),
      ),
    ),
  );

  private loadedChallenges(challengeId: number): Challenge[] {
    const challenge = this.challengeDetails()[challengeId];
    return challenge ? [challenge] : [];
  }
}

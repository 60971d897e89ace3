import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, forkJoin, map, merge, of, switchMap, takeUntil, tap } from 'rxjs';
import {
  CodeResponseActionEnum,
  CodeResponseModalComponent,
} from '../ui/code-response-modal/code-response-modal.component';
import { SubmitCodeModalComponent } from '../ui/submit-code-modal/submit-code-modal.component';
import { CodeResultService } from './code-result.service';
import { outcomeOf, resultFromError, resultToState } from './code-submission';
import { GamificationApiService } from './gamification-api.service';
import { GamificationFacadeService } from './gamification-facade.service';
import {
  GamificationApiActions,
  GamificationCompletePageActions,
  GamificationIncompletePageActions,
  GamificationPageActions,
} from './gamification.actions';
import type { CodeSubmissionResult } from './gamification.model';
import { gamificationFeature } from './gamification.reducer';
import { LateOutcomeService } from './late-outcome.service';

const MODAL_CLASSES = ['pv-modal-fit', 'rounded-modal', 'small-gamification-modal'];

@Injectable()
export class GamificationPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(GamificationApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly codeResults = inject(CodeResultService);
  private readonly gamification = inject(GamificationFacadeService);
  private readonly lateOutcomeService = inject(LateOutcomeService);
  private readonly overlays = inject(OverlayService);
  private readonly store = inject(Store);

  /** Whether the dialog for entering a code is open. If so, the result of the previous code appears as a toast. */
  private isCodeDialogOpen = false;

  private readonly challenges = this.store.selectSignal(gamificationFeature.selectChallenges);
  private readonly isAuthenticated = this.store.selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly pageEnded$ = merge(
    this.actions$.pipe(ofType(GamificationPageActions.leavePage)),
    this.authentication.loginEnded$,
  );

  readonly getGamificationPageData$ = createEffect(() =>
    readLive({
      on: [GamificationPageActions.enterPage],
      until: [GamificationPageActions.leavePage],
      isReadAtStart: true,
      changes: () =>
        this.actions$.pipe(
          ofType(GamificationApiActions.submitCodeSuccess),
          filter(({ response }) => outcomeOf(response) === 'correct'),
        ),
      read: ({ challengeModuleId }, appName) => {
        const person = this.person();
        return forkJoin({
          challengeModule: this.api.getChallengeModule(appName, challengeModuleId),
          challenges: this.api.getChallenges(appName),
          progress: person ? this.api.getGamificationProgress(appName, challengeModuleId) : of(undefined),
          challengeCompletions: person ? this.api.getChallengeCompletions(appName, person.user) : of(undefined),
        }).pipe(map(GamificationApiActions.getGamificationPageDataSuccess));
      },
      failure: GamificationApiActions.getGamificationPageDataFailure,
    }),
  );

  readonly navigateToTab$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationPageActions.goToTab),
      map(({ moduleId, tabRoute }) =>
        NavigationActions.goToAppModule({
          urlSegments: [moduleId, MODULE_ROUTE_PATHS.challenge, tabRoute],
          extras: { info: 'by tap' },
        }),
      ),
    ),
  );

  readonly navigateToChallenge$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationIncompletePageActions.selectChallenge, GamificationCompletePageActions.selectChallenge),
      tap(({ challengeId }) => this.analytics.clickItem('challenge_list_item', challengeId)),
      map(({ challengeId, moduleId }) =>
        NavigationActions.goToAppPage({
          urlSegments: [ROUTE_PATHS.challenge, challengeId],
          extras: { queryParams: { moduleId } },
        }),
      ),
    ),
  );

  readonly openSubmitCodeModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationPageActions.selectEnterCode),
      // Doesn't open the dialog while another code is being submitted, because a new code would not be sent.
      filter(() => !this.gamification.isSubmittingModuleCode()),
      exhaustMap(({ challengeModuleId }) =>
        this.overlays
          .openModal({
            component: () => Promise.resolve(SubmitCodeModalComponent),
            inputs: { isAuthenticated: this.isAuthenticated() },
            label: 'GAMIFICATION_FOUND_A_CODE',
            cssClass: MODAL_CLASSES,
          })
          .pipe(
            tap({ subscribe: () => (this.isCodeDialogOpen = true), finalize: () => (this.isCodeDialogOpen = false) }),
            filter(Boolean),
            map((answer) =>
              answer !== true && this.isAuthenticated()
                ? GamificationPageActions.submitAllChallenges({ challengeModuleId, answer })
                : GamificationPageActions.goToLogin(),
            ),
            takeUntil(this.pageEnded$),
          ),
      ),
    ),
  );

  readonly submitAllChallenges$ = createEffect(() =>
    write({
      on: [GamificationPageActions.submitAllChallenges],
      canResend: true,
      send: ({ challengeModuleId: gamificationModuleId, answer }, appName) =>
        this.codeResults
          .getResult(
            appName,
            'found',
            this.api.submitAllChallenges(appName, gamificationModuleId, answer),
            this.challenges().filter(({ module }) => module === gamificationModuleId),
          )
          .pipe(map((response) => GamificationApiActions.submitCodeSuccess({ response, gamificationModuleId }))),
      suppressErrorToast: true,
      failure: ({ error }, { challengeModuleId: gamificationModuleId }) =>
        GamificationApiActions.submitCodeSuccess({ response: resultFromError(error), gamificationModuleId }),
    }),
  );

  readonly navigateToResponsePage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(GamificationApiActions.submitCodeSuccess),
      filter(
        ({ response, gamificationModuleId }) =>
          !this.lateOutcomeService.showToastIfUserLeft(
            response,
            ROUTE_PARAMS.moduleId,
            gamificationModuleId,
            this.isCodeDialogOpen,
          ),
      ),
      switchMap(({ response, gamificationModuleId: moduleId }) =>
        ['correct', 'incorrect'].includes(outcomeOf(response))
          ? this.showResult(response, moduleId)
          : of(
              NavigationActions.goToAppPage({
                urlSegments: [ROUTE_PATHS.response],
                extras: { state: resultToState(response), queryParams: { moduleId } },
              }),
            ),
      ),
    ),
  );

  private showResult(response: CodeSubmissionResult, challengeModuleId: number) {
    return this.overlays
      .openModal({
        component: () => Promise.resolve(CodeResponseModalComponent),
        inputs: { response },
        label: outcomeOf(response) === 'correct' ? 'GAMIFICATION_CONGRATULATION' : 'GAMIFICATION_INCORRECT_CAPS',
        cssClass: MODAL_CLASSES,
      })
      .pipe(
        filter((choice) => choice === CodeResponseActionEnum.TryAgain),
        map(() => GamificationPageActions.selectEnterCode({ challengeModuleId })),
        takeUntil(this.pageEnded$),
      );
  }
}

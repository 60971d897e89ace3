import { inject, Injectable } from '@angular/core';
import { NavigationActions, type NavigationTarget } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map } from 'rxjs';
import { ChallengeResponsePageActions } from './gamification.actions';

@Injectable()
export class ChallengeResponsePageEffects {
  private readonly actions$ = inject(Actions);

  readonly goToChallengePage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChallengeResponsePageActions.goToChallenge),
      map(({ challengeId }) =>
        NavigationActions.goToAppPage(this.replacementTarget(ROUTE_PATHS.challenge, challengeId)),
      ),
    ),
  );

  readonly goToGamificationPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChallengeResponsePageActions.goToChallengeList),
      map(({ moduleId }) =>
        NavigationActions.goToAppModule(this.replacementTarget(moduleId, MODULE_ROUTE_PATHS.challenge)),
      ),
    ),
  );

  readonly goToHome$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChallengeResponsePageActions.goToHome),
      map(() => NavigationActions.goToAppPage(this.replacementTarget())),
    ),
  );

  /**
   * Replaces the response page in the browser's history. Otherwise, the Back button would open the response page, which
   * would navigate forward again.
   */
  private replacementTarget(...urlSegments: NavigationTarget['urlSegments']): NavigationTarget {
    return { urlSegments, extras: { replaceUrl: true } };
  }
}

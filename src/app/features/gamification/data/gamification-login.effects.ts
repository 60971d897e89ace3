import { inject, Injectable } from '@angular/core';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { ChallengePageActions, ChallengeResponsePageActions, GamificationPageActions } from './gamification.actions';

@Injectable()
export class GamificationLoginEffects {
  private readonly actions$ = inject(Actions);
  private readonly loginPrompt = inject(LoginPromptService);

  readonly navigateToLogin$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(
          ChallengePageActions.goToLogin,
          ChallengeResponsePageActions.goToLogin,
          GamificationPageActions.goToLogin,
        ),
        tap(() => this.loginPrompt.navigateToLoginWithRedirect()),
      ),
    { dispatch: false },
  );
}

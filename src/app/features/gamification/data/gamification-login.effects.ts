import { inject, Injectable } from '@angular/core';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { ChallengePageActions, ChallengeResponsePageActions, GamificationPageActions } from './gamification.actions';

@Injectable()
export class GamificationLoginEffects {
  private readonly loginPrompt = inject(LoginPromptService);

  readonly navigateToLogin$ = createSideEffect(
    [ChallengePageActions.goToLogin, ChallengeResponsePageActions.goToLogin, GamificationPageActions.goToLogin],
    () => this.loginPrompt.navigateToLoginWithRedirect(),
  );
}

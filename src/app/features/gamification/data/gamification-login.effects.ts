import { inject, Injectable } from '@angular/core';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { doOn } from '@core/store/do-on';
import { ChallengePageActions, ChallengeResponsePageActions, GamificationPageActions } from './gamification.actions';

@Injectable()
export class GamificationLoginEffects {
  private readonly loginPrompt = inject(LoginPromptService);

  readonly navigateToLogin$ = doOn(
    [ChallengePageActions.goToLogin, ChallengeResponsePageActions.goToLogin, GamificationPageActions.goToLogin],
    () => this.loginPrompt.navigateToLoginWithRedirect(),
  );
}

import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { timer } from 'rxjs';
import { outcomeOf, pointsScored, resultFromState, type CodeOutcome } from '../../data/code-submission';
import { GamificationFacadeService } from '../../data/gamification-facade.service';
import { GAMIFICATION_ROUTE_PARAMS } from '../../data/gamification-paths';
import { ChallengeResponsePageActions as PageActions } from '../../data/gamification.actions';

const MOVE_ON_DELAY_MS = 3000;

const OUTCOME_DETAILS: Record<CodeOutcome, { icon: string; label: string; message: string }> = {
  correct: { icon: 'stars', label: 'GAMIFICATION_CONGRATULATION', message: 'GAMIFICATION_COMPLETED_CHALLENGE_MESSAGE' },
  incorrect: { icon: 'thumb_down', label: 'GAMIFICATION_TRY_AGAIN', message: 'GAMIFICATION_INCORRECT_CAPS' },
  attemptLimit: {
    icon: 'thumb_down',
    label: 'GAMIFICATION_ATTEMPT_LIMIT_EXCEEDED',
    message: 'GAMIFICATION_ATTEMPT_LIMIT_EXCEEDED_MESSAGE',
  },
  unauthorised: { icon: 'lock', label: 'GAMIFICATION_UNAUTHORISED', message: 'GAMIFICATION_UNAUTHORISED_MESSAGE' },
  error: { icon: 'new_releases', label: 'GAMIFICATION_ERROR', message: 'GAMIFICATION_ERROR_MESSAGE' },
};

@Component({
  selector: 'pv-challenge-response-page',
  imports: [IonButton, TranslatePipe],
  templateUrl: './challenge-response-page.component.html',
  styleUrl: './challenge-response-page.component.scss',
})
export class ChallengeResponsePageComponent {
  private readonly gamification = inject(GamificationFacadeService);
  private readonly router = inject(Router);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  // Normally, this page is created during the navigation that opens it. But after a browser reload, it is created after
  // the navigation has ended, when `currentNavigation` returns null.
  private readonly navigation = this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation();
  private readonly result = resultFromState(this.navigation?.extras.state);
  private readonly challengeId = parseId(this.query.get(GAMIFICATION_ROUTE_PARAMS.challengeId));

  protected readonly moduleId = parseId(this.query.get(ROUTE_PARAMS.moduleId));
  protected readonly outcome = this.result && outcomeOf(this.result);
  protected readonly outcomeDetails = this.outcome && OUTCOME_DETAILS[this.outcome];
  protected readonly points = this.result && pointsScored(this.result);

  private readonly openListAction =
    this.moduleId === undefined ? undefined : PageActions.goToChallengeList({ moduleId: this.moduleId });
  private readonly openChallengeAction =
    this.challengeId === undefined ? undefined : PageActions.goToChallenge({ challengeId: this.challengeId });

  constructor() {
    if (!this.result) this.goToPrevious();
    if (this.outcome === 'correct' || this.outcome === 'attemptLimit') {
      timer(MOVE_ON_DELAY_MS)
        .pipe(takeUntilDestroyed())
        .subscribe(() => this.goToChallengeList());
    }
  }

  protected goToChallengeList(): void {
    this.gamification.dispatch(this.openListAction ?? this.openChallengeAction ?? PageActions.goToHome());
  }

  protected goToPrevious(): void {
    this.gamification.dispatch(this.openChallengeAction ?? this.openListAction ?? PageActions.goToHome());
  }

  protected onSelectLogin(): void {
    this.gamification.dispatch(PageActions.goToLogin());
  }
}

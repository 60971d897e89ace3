import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { IonContent } from '@ionic/angular/ion-content';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { GAMIFICATION_ROUTE_PARAMS } from '../data/gamification-paths';
import { ChallengePageActions } from '../data/gamification.actions';
import { ChallengeDetailComponent } from '../ui/challenge-detail/challenge-detail.component';

@Component({
  selector: 'pv-challenge-page',
  imports: [ChallengeDetailComponent, IonContent, LoadStateComponent],
  template: `
    <ion-content [class]="'pv-challenge-page-' + challengeId()">
      <pv-load-state class="pv-column" [status]="view().status">
        @if (view().status === 'loaded' && view().challenge; as challenge) {
          <pv-challenge-detail
            [challenge]="challenge"
            [challengeCompletion]="view().completion"
            [challengeAttempts]="view().attempts"
            [isAuthenticated]="isAuthenticated()"
            [submitting]="submitting()"
            (submitChallenge)="submit($event.code)"
            (selectLogin)="logIn()"
          />
        }
      </pv-load-state>
    </ion-content>
  `,
  styleUrl: './scrolling-page.scss',
})
export class ChallengePageComponent {
  private readonly gamification = inject(GamificationFacadeService);

  protected readonly challengeId = onDetailPage(GAMIFICATION_ROUTE_PARAMS.challengeId, {
    enter: (challengeId) => this.gamification.dispatch(ChallengePageActions.enterPage({ challengeId })),
    leave: () => this.gamification.dispatch(ChallengePageActions.leavePage()),
  });
  protected readonly view = this.gamification.challengeView(this.challengeId);
  protected readonly submitting = computed(() => this.gamification.isSubmittingChallengeCode(this.challengeId()));
  protected readonly isAuthenticated = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), {
    requireSync: true,
  });

  protected submit(answer: string): void {
    this.gamification.dispatch(ChallengePageActions.submitChallenge({ challengeId: this.challengeId(), answer }));
  }

  protected logIn(): void {
    this.gamification.dispatch(ChallengePageActions.goToLogin());
  }
}

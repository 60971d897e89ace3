import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '@shared/load-state/load-state.component';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { GamificationCompletePageActions } from '../data/gamification.actions';
import { ChallengeListComponent } from '../ui/challenge-list/challenge-list.component';
import { injectModuleId } from './route-module-id';

@Component({
  selector: 'pv-gamification-complete-page',
  imports: [ChallengeListComponent, IonContent, LoadStateComponent],
  template: `
    <ion-content>
      <pv-load-state
        class="pv-column"
        emptyMessage="GAMIFICATION_USER_NOT_PLAYED"
        [status]="view().status"
        [empty]="!view().completed.length"
      >
        <pv-challenge-list [challenges]="view().completed" (challengeClick)="open($event.challengeId)" />
      </pv-load-state>
    </ion-content>
  `,
  styleUrl: './scrolling-page.scss',
})
export class GamificationCompletePageComponent {
  private readonly gamification = inject(GamificationFacadeService);
  private readonly moduleId = injectModuleId();

  protected readonly view = this.gamification.moduleView(this.moduleId);

  protected open(challengeId: number): void {
    this.gamification.dispatch(
      GamificationCompletePageActions.selectChallenge({ challengeId, moduleId: this.moduleId() }),
    );
  }
}

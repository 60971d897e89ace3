import { Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { GamificationCompletePageActions, GamificationIncompletePageActions } from '../data/gamification.actions';
import { ChallengeListComponent } from '../ui/challenge-list/challenge-list.component';
import { injectModuleId } from './inject-module-id';

const LISTS = {
  incomplete: {
    select: GamificationIncompletePageActions.selectChallenge,
    emptyMessage: 'GAMIFICATION_USER_FINISHED_ALL',
  },
  completed: { select: GamificationCompletePageActions.selectChallenge, emptyMessage: 'GAMIFICATION_USER_NOT_PLAYED' },
};

@Component({
  selector: 'pv-challenges-tab',
  imports: [ChallengeListComponent, IonContent, LoadStateComponent],
  template: `
    <ion-content>
      <pv-load-state
        class="pv-column"
        [emptyMessage]="hasChallenges() ? listOptions().emptyMessage : undefined"
        [status]="view().status"
        [empty]="!view()[list()].length"
      >
        <pv-challenge-list [challenges]="view()[list()]" (challengeClick)="open($event.challengeId)" />
      </pv-load-state>
    </ion-content>
  `,
  styleUrl: './scrolling-page.scss',
})
export class ChallengesTabComponent {
  private readonly gamification = inject(GamificationFacadeService);
  private readonly moduleId = injectModuleId();

  readonly list = input.required<keyof typeof LISTS>();

  protected readonly listOptions = computed(() => LISTS[this.list()]);
  protected readonly view = this.gamification.moduleView(this.moduleId);

  /**
   * Whether the module has any visible challenges. If not, the page must not say that the user has completed them all.
   */
  protected readonly hasChallenges = computed(() => this.view().completed.length + this.view().incomplete.length > 0);

  protected open(challengeId: number): void {
    this.gamification.dispatch(this.listOptions().select({ challengeId, moduleId: this.moduleId() }));
  }
}

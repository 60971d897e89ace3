import { computed, inject, Service, type Signal } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { StoreFacade } from '@core/util/store/store-facade';
import { ChallengePageActions, GamificationPageActions } from './gamification.actions';
import { gamificationSelectors } from './gamification.selectors';

@Service()
export class GamificationFacadeService extends StoreFacade {
  private readonly pendingActions = inject(PendingActions);

  readonly leaderboardView = this.store.selectSignal(gamificationSelectors.selectLeaderboardView);
  /** Whether a code for any of the module's challenges is being submitted. */
  readonly isSubmittingModuleCode = computed(() =>
    this.pendingActions.has(GamificationPageActions.submitAllChallenges),
  );

  moduleView(moduleId: Signal<number>) {
    return this.selectFor(moduleId, gamificationSelectors.selectModuleView);
  }

  challengeView(challengeId: Signal<number>) {
    return this.selectFor(challengeId, gamificationSelectors.selectChallengeView);
  }

  /** Whether a code for this challenge is being submitted. */
  isSubmittingChallengeCode(challengeId: number): boolean {
    return this.pendingActions.has(ChallengePageActions.submitChallenge, { challengeId });
  }

  private selectFor<View>(id: Signal<number>, selectorFor: (id: number) => (state: object) => View): Signal<View> {
    const selected = computed(() => this.store.selectSignal(selectorFor(id())));
    return computed(() => selected()());
  }
}

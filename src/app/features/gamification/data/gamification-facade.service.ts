import { computed, Service, type Signal } from '@angular/core';
import { StoreFacade } from '@core/store/store-facade';
import { gamificationFeature } from './gamification.reducer';
import { gamificationSelectors } from './gamification.selectors';

@Service()
export class GamificationFacadeService extends StoreFacade {
  readonly leaderboardView = this.store.selectSignal(gamificationSelectors.selectLeaderboardView);
  readonly submitting = this.store.selectSignal(gamificationFeature.selectSubmitting);

  moduleView(moduleId: Signal<number>) {
    return this.selectFor(moduleId, gamificationSelectors.selectModuleView);
  }

  challengeView(challengeId: Signal<number>) {
    return this.selectFor(challengeId, gamificationSelectors.selectChallengeView);
  }

  private selectFor<View>(id: Signal<number>, selectorFor: (id: number) => (state: object) => View): Signal<View> {
    const selected = computed(() => this.store.selectSignal(selectorFor(id())));
    return computed(() => selected()());
  }
}

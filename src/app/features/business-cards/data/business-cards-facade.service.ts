import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { businessCardsFeature } from './business-cards.reducer';

@Service()
export class BusinessCardsFacadeService extends StoreFacade {
  getMyCardDesign() {
    return this.store.select(businessCardsFeature.selectDesign);
  }

  hasDesignFailed() {
    return this.store.select(businessCardsFeature.selectDesignFailed);
  }

  /** Emits `undefined` until the design, the person and the links are loaded. */
  getMyCard() {
    return this.store.select(businessCardsFeature.selectMyCard);
  }
}

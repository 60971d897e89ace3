import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { userBusinessCardsFeature } from './user-business-cards.reducer';

@Service()
export class UserBusinessCardsFacadeService extends StoreFacade {
  getPage() {
    return this.store.select(userBusinessCardsFeature.selectPage);
  }

  getContactsWithoutSelected() {
    return this.store.select(userBusinessCardsFeature.selectContactsWithoutSelected);
  }

  getContactsSelected() {
    return this.store.select(userBusinessCardsFeature.selectContactsSelected);
  }

  getAppBusinessCardSettings() {
    return this.store.select(userBusinessCardsFeature.selectAppSettings);
  }
}

import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { userBadgeContactsFeature } from './badge-contacts.reducer';

@Service()
export class UserBadgeContactsFacadeService extends StoreFacade {
  getPage() {
    return this.store.select(userBadgeContactsFeature.selectUserBadgeContactsState);
  }
}

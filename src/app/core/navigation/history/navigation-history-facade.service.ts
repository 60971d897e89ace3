import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { navigationHistoryFeature } from './navigation-history.reducer';

@Service()
export class NavigationHistoryFacadeService extends StoreFacade {
  getCurrentState() {
    return this.store.select(navigationHistoryFeature.selectCurrentState);
  }

  getHistory() {
    return this.store.select(navigationHistoryFeature.selectHistory);
  }
}

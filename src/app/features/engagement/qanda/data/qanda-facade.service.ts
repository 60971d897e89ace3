import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { qandaSelectors } from './qanda.selectors';

@Service()
export class QandaFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(qandaSelectors.selectListView);
  }

  getPageView() {
    return this.store.select(qandaSelectors.selectPageView);
  }
}

import { Service } from '@angular/core';
import { StoreFacade } from '@core/store/store-facade';
import { PortalSelectors } from './portal.selectors';

@Service()
export class PortalFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(PortalSelectors.selectListView);
  }

  getSinglePortalApp() {
    return this.store.select(PortalSelectors.selectSinglePortalApp);
  }

  getPortalModule() {
    return this.store.select(PortalSelectors.selectPortalModule);
  }
}

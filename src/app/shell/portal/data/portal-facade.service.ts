import { inject, Service } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { StoreFacade } from '@core/store/store-facade';
import { UnderWay } from '@core/writing/under-way.service';
import { PortalListPageActions } from './portal.actions';
import { PortalSelectors } from './portal.selectors';

@Service()
export class PortalFacadeService extends StoreFacade {
  private readonly underWay = inject(UnderWay);

  isEntering(portalApp: PortalApp): boolean {
    return this.underWay.has(PortalListPageActions.preauthNavToPortalApp, { portalApp });
  }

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

import { inject, Service } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import type { PortalApp } from '@core/app/portal/portal.model';
import { StoreFacade } from '@core/util/store/store-facade';
import { PortalListPageActions } from './portal.actions';
import { PortalSelectors } from './portal.selectors';

@Service()
export class PortalFacadeService extends StoreFacade {
  private readonly pendingActions = inject(PendingActions);

  isEntering(portalApp: PortalApp): boolean {
    return this.pendingActions.has(PortalListPageActions.preauthNavToPortalApp, { portalApp });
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

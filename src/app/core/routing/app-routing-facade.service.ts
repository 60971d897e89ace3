import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { RouterSelectors } from './router.selectors';

@Service()
export class AppRoutingFacadeService extends StoreFacade {
  getCurrentRoute() {
    return this.store.select(RouterSelectors.selectCurrentRoute);
  }

  getCurrentModuleId() {
    return this.store.select(RouterSelectors.selectCurrentModuleId);
  }

  getQueryParam(name: string) {
    return this.store.select(RouterSelectors.selectQueryParam(name));
  }

  getRouteParams() {
    return this.store.select(RouterSelectors.selectRouteParams);
  }
}

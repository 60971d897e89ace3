import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { AppCoreSelectors } from './app-core.selectors';

@Service()
export class AppCoreFacadeService extends StoreFacade {
  getAppInitialising() {
    return this.store.select(AppCoreSelectors.selectAppInitialising);
  }

  getAppName() {
    return this.store.select(AppCoreSelectors.selectAppName);
  }

  getAppSettings() {
    return this.store.select(AppCoreSelectors.selectAppSettings);
  }

  getOneSignalUserId() {
    return this.store.select(AppCoreSelectors.selectOneSignalUserId);
  }
}

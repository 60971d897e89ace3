import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { AgendaModuleSelectors } from './agenda.selectors';

@Service()
export class AgendaModuleFacadeService extends StoreFacade {
  getPageView() {
    return this.store.select(AgendaModuleSelectors.selectPageView);
  }
}

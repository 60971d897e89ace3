import { Service } from '@angular/core';
import { StoreFacade } from '@core/store/store-facade';
import { AgendaModuleSelectors } from './agenda.selectors';

@Service()
export class AgendaModuleFacadeService extends StoreFacade {
  getPageView() {
    return this.store.select(AgendaModuleSelectors.selectPageView);
  }
}

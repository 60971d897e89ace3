import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { abstractsFeature } from './abstracts.reducer';

@Service()
export class AbstractsFacadeService extends StoreFacade {
  getModule() {
    return this.store.select(abstractsFeature.selectModule);
  }

  getList() {
    return this.store.select(abstractsFeature.selectList);
  }

  getDetail() {
    return this.store.select(abstractsFeature.selectDetail);
  }
}

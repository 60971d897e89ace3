import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { iframeFeature } from './iframe.reducer';

@Service()
export class IframeFacadeService extends StoreFacade {
  getView() {
    return this.store.select(iframeFeature.selectView);
  }
}

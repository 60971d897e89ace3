import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { documentsFeature } from './documents.reducer';

@Service()
export class DocumentsFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(documentsFeature.selectListView);
  }
}

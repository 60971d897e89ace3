import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { infoPageFeature } from './info-page.reducer';

@Service()
export class InfoPageFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(infoPageFeature.selectListView);
  }

  getDetailsView() {
    return this.store.select(infoPageFeature.selectInfoPageDetailsPage);
  }
}

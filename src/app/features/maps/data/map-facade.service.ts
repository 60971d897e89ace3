import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { mapFeature } from './map.reducer';

@Service()
export class MapFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(mapFeature.selectListView);
  }

  getDetailView() {
    return this.store.select(mapFeature.selectDetailView);
  }
}

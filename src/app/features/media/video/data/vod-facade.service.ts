import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { vodFeature } from './vod.reducer';

@Service()
export class VodFacadeService extends StoreFacade {
  getVodModule() {
    return this.store.select(vodFeature.selectModule);
  }

  getStatus() {
    return this.store.select(vodFeature.selectStatus);
  }

  isSearching() {
    return this.store.select(vodFeature.selectIsSearching);
  }

  getActiveVideo() {
    return this.store.select(vodFeature.selectVideo);
  }
}

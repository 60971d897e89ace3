import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { liveStreamPageFeature } from './live-stream-page.reducer';
import { liveStreamFeature } from './live-stream.reducer';

@Service()
export class LiveStreamFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(liveStreamFeature.selectListView);
  }

  getPage() {
    return this.store.select(liveStreamPageFeature.selectLiveStreamPageState);
  }
}

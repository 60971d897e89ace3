import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { livePollingFeature } from './live-polling.reducer';

@Service()
export class LivePollingFacadeService extends StoreFacade {
  getLivePollPageState() {
    return this.store.select(livePollingFeature.selectLivePollPage);
  }

  getLivePollingLandingPageState() {
    return this.store.select(livePollingFeature.selectLandingPage);
  }
}

import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { socialMediaFeature } from './social-media.reducer';

@Service()
export class SocialMediaFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(socialMediaFeature.selectListView);
  }

  getTwitterView() {
    return this.store.select(socialMediaFeature.selectTwitterView);
  }
}

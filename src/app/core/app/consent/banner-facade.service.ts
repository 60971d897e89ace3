import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { BannerSelectors } from './banner.selectors';

@Service()
export class BannerFacadeService extends StoreFacade {
  getGlobalBannerConfig() {
    return this.store.select(BannerSelectors.globalBannerConfig);
  }

  getCookieConfig() {
    return this.store.select(BannerSelectors.selectCookieConfig);
  }

  selectAllowAnalytics() {
    return this.store.select(BannerSelectors.selectAnalyticsConsent);
  }
}

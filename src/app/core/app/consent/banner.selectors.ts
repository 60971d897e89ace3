import { createSelector } from '@ngrx/store';
import { bannerFeature } from './banner.reducer';

export const BannerSelectors = {
  globalBannerConfig: bannerFeature.selectGlobalBanner,
  selectCookieConfig: bannerFeature.selectCookies,
  selectAnalyticsConsent: createSelector(bannerFeature.selectCookies, (cookies) => cookies.allow_analytics === true),
};

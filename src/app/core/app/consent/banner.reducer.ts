import { createFeature, createReducer, on } from '@ngrx/store';
import { AppCoreActions } from '../app-core.actions';
import { BannerActions } from './banner.actions';
import type { CookieConfig, GlobalBannerConfig } from './banner.model';

interface BannerState {
  globalBanner: GlobalBannerConfig;
  cookies: CookieConfig;
}

const initialState: BannerState = {
  globalBanner: { enabled: false, hasDismissed: false },
  cookies: { initialising: true },
};

export const bannerFeature = createFeature({
  name: 'banner',
  reducer: createReducer(
    initialState,
    // Removes the banner and the consent when another event begins to open, because they don't apply to that event.
    on(AppCoreActions.initialiseApp, () => initialState),
    on(BannerActions.fetchGlobalBannerConfigSuccess, (state, { config }) => ({
      ...state,
      globalBanner: { ...state.globalBanner, ...config, enabled: true },
    })),
    on(BannerActions.fetchGlobalBannerConfigFailure, BannerActions.resetGlobalBanner, (state) => ({
      ...state,
      globalBanner: { enabled: false, hasDismissed: state.globalBanner.hasDismissed },
    })),
    on(BannerActions.setHasDismissed, (state, { hasDismissed }) => ({
      ...state,
      globalBanner: { ...state.globalBanner, hasDismissed },
    })),
    on(BannerActions.fetchCookiesConfigurationSuccess, (state, { cookies }) => ({
      ...state,
      cookies: { ...state.cookies, ...cookies, initialising: false },
    })),
    on(BannerActions.acceptAllCookiesSuccess, BannerActions.saveSelectedCookiesSuccess, (state, { cookies }) => ({
      ...state,
      cookies: { ...state.cookies, ...cookies, showCustomisation: false },
    })),
    on(BannerActions.showCookiesCustomisation, (state, { show }) => ({
      ...state,
      cookies: { ...state.cookies, showCustomisation: show },
    })),
  ),
});

import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { bannerFeature } from '@core/app/consent/banner.reducer';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { navigationFeature } from '@core/navigation/menus/navigation.reducer';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { BannerEffects } from '../banners/banner.effects';
import { CookieConsentEffects } from '../banners/cookie-consent.effects';
import { NavigationEffects } from '../menus/navigation.effects';

/** The state and effects of the menus, the global banner and the cookie consent. */
export function provideLayout(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(navigationFeature),
    provideState(bannerFeature),
    provideEffects(NavigationEffects, BannerEffects, CookieConsentEffects),
    provideTitleSelector('module', NavigationSelectors.moduleTitle),
  ]);
}

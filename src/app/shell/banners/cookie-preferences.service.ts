import { inject, Service } from '@angular/core';
import type { CookiePreferences } from '@core/consent/banner.model';
import { StorageService } from '@core/storage/storage.service';

const keyOf = (appName: string) => `${appName}-cookie-preferences`;

export function completePreferences(given: Partial<CookiePreferences> = {}, otherwise = false): CookiePreferences {
  return {
    allow_functional: given.allow_functional ?? otherwise,
    allow_performance: given.allow_performance ?? otherwise,
    allow_analytics: given.allow_analytics ?? otherwise,
    allow_advertising: given.allow_advertising ?? otherwise,
    cookies_dismissed: given.cookies_dismissed ?? otherwise,
  };
}

/** Keeps an event's consent on the device. */
@Service()
export class CookiePreferencesService {
  private readonly storage = inject(StorageService);

  getCookies(appName: string): Partial<CookiePreferences> | undefined {
    const stored = this.storage.getFromStorage(keyOf(appName));
    return stored && typeof stored === 'object' ? stored : undefined;
  }

  setCookies(appName: string, preferences: CookiePreferences): void {
    this.storage.setStorageItem(keyOf(appName), preferences);
  }
}

import { inject, Service } from '@angular/core';
import type { CookiePreferences } from '@core/app/consent/banner.model';
import { StorageService } from '@core/device/storage/storage.service';
import { map, type Observable } from 'rxjs';

const keyOf = (appName: string) => `${appName}-cookie-preferences`;

export function completePreferences(
  preferences: Partial<CookiePreferences> = {},
  defaultValue = false,
): CookiePreferences {
  return {
    allow_functional: preferences.allow_functional ?? defaultValue,
    allow_performance: preferences.allow_performance ?? defaultValue,
    allow_analytics: preferences.allow_analytics ?? defaultValue,
    allow_advertising: preferences.allow_advertising ?? defaultValue,
    cookies_dismissed: preferences.cookies_dismissed ?? defaultValue,
  };
}

/** Stores the user's consent for each event on the device. */
@Service()
export class CookiePreferencesService {
  private readonly storage = inject(StorageService);

  /** Emits the stored preferences, and again whenever another tab changes them. */
  getCookies(appName: string): Observable<Partial<CookiePreferences> | undefined> {
    return this.storage
      .watch(keyOf(appName))
      .pipe(map((stored) => (stored && typeof stored === 'object' ? stored : undefined)));
  }

  setCookies(appName: string, preferences: CookiePreferences): void {
    this.storage.setStorageItem(keyOf(appName), preferences);
  }
}

import { inject, Service } from '@angular/core';
import type { CookiePreferences } from '@core/app/consent/banner.model';
import { StorageService } from '@core/device/storage/storage.service';
import { map, type Observable } from 'rxjs';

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

  /** The answer that is stored, and then whatever another tab stores in its place. */
  getCookies(appName: string): Observable<Partial<CookiePreferences> | undefined> {
    return this.storage
      .watch(keyOf(appName))
      .pipe(map((stored) => (stored && typeof stored === 'object' ? stored : undefined)));
  }

  setCookies(appName: string, preferences: CookiePreferences): void {
    this.storage.setStorageItem(keyOf(appName), preferences);
  }
}

import { inject, Service } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { CookiePreferences } from '@core/consent/banner.model';
import { CookieConsentApiService } from '@core/consent/cookie-consent-api.service';
import { StorageService } from '@core/storage/storage.service';
import { catchError, EMPTY, filter, switchMap, type Observable } from 'rxjs';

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

/** Keeps an event's consent on the device, and the server informed of it. */
@Service()
export class CookiePreferencesService {
  private readonly api = inject(CookieConsentApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly storage = inject(StorageService);

  getCookies(appName: string): Partial<CookiePreferences> | undefined {
    const stored = this.storage.getFromStorage(keyOf(appName));
    return stored && typeof stored === 'object' ? stored : undefined;
  }

  /** Stores at once. The stream sends the opt-in whenever a user has logged in with access, and emits when it has. */
  setCookies(appName: string, preferences: CookiePreferences): Observable<unknown> {
    this.storage.setStorageItem(keyOf(appName), preferences);
    return this.authentication.hasAppAccessAndAuthenticated().pipe(
      filter(Boolean),
      switchMap(() => this.api.setCookieConsent(appName, preferences.allow_analytics)),
      // The device's record decides what is tracked, and the next start sends it again.
      catchError(() => EMPTY),
    );
  }
}

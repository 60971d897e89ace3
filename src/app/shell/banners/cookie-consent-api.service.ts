import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';

@Service()
export class CookieConsentApiService {
  private readonly api = inject(ApiClient);

  setCookieConsent(appName: string, analyticsOptIn: boolean) {
    return this.api.post<unknown>(appName, apiPath`/me/set-analytics-prefs/`, { analytics_opt_in: analyticsOptIn });
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { GlobalBanner } from '@core/app/consent/banner.model';

@Service()
export class BannerApiService {
  private readonly api = inject(ApiClient);

  getBannerConfig(appName: string) {
    return this.api.get<GlobalBanner>(appName, apiPath`/global-banner/`);
  }
}

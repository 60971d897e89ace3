import { inject, Service } from '@angular/core';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { GlobalBanner } from './banner.model';

@Service()
export class BannerApiService {
  private readonly api = inject(ApiClient);

  getBannerConfig(appName: string) {
    return this.api.get<GlobalBanner>(appName, apiPath`/global-banner/`);
  }
}

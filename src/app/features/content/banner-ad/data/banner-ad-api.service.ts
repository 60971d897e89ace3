import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { Observable } from 'rxjs';
import type { BannerAd } from './banner-ad.model';

@Service()
export class BannerAdApiService {
  private readonly api = inject(ApiClient);

  getBannerAds(appName: string): Observable<BannerAd[]> {
    return this.api.get(appName, apiPath`/banner-ads/`);
  }
}

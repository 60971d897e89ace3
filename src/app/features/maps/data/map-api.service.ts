import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import type { MapModuleSettings, MapRecord } from './map.model';

@Service()
export class MapApiService {
  private readonly api = inject(ApiClient);

  getMaps(appName: string) {
    return this.api.get<MapRecord[]>(appName, apiPath`/maps/`);
  }

  getModules(appName: string) {
    return this.api.get<MapModuleSettings[]>(appName, API_URLS.maps);
  }
}

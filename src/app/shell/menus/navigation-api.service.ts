import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { AppModuleRecord } from '@core/navigation/modules/module.model';

@Service()
export class NavigationApiService {
  private readonly api = inject(ApiClient);

  getModules(appName: string) {
    return this.api.get<AppModuleRecord[]>(appName, apiPath`/modules/`);
  }
}

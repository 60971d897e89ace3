import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { AppModuleRecord } from './module.model';

@Service()
export class ModuleApiService {
  private readonly api = inject(ApiClient);

  getModule(appName: string, moduleId: number) {
    return this.api.get<AppModuleRecord>(appName, apiPath`/modules/${moduleId}/`);
  }
}

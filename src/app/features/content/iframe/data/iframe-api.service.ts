import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { IframeModuleSettings } from './iframe.model';

@Service()
export class IframeApiService {
  private readonly api = inject(ApiClient);

  getModules(appName: string) {
    return this.api.get<IframeModuleSettings[]>(appName, apiPath`/module-types/iframe/`);
  }
}

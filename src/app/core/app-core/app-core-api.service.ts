import { inject, Service } from '@angular/core';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { AppSettings } from './app-settings.model';

@Service()
export class AppCoreApiService {
  private readonly api = inject(ApiClient);

  getAppSettings(appName: string) {
    return this.api.get<AppSettings>(appName, apiPath`/`);
  }
}

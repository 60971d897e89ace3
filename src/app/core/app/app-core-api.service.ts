import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { map } from 'rxjs';
import type { AppSettings } from './app-settings.model';

/** The default values of settings that the server omits. */
const DEFAULTS = { languages: [], theme: null };

@Service()
export class AppCoreApiService {
  private readonly api = inject(ApiClient);

  getAppSettings(appName: string) {
    return this.api
      .get<AppSettings>(appName, apiPath`/`)
      .pipe(map((settings): AppSettings => ({ ...DEFAULTS, ...settings })));
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { DirectLink } from '../organiser-actions/direct-link';

@Service()
export class DirectLinkApiService {
  private readonly api = inject(ApiClient);

  getDirectLinks(appName: string) {
    return this.api.get<DirectLink[]>(appName, apiPath`/module-types/directlink/`);
  }
}

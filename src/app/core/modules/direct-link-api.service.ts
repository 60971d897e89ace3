import { inject, Service } from '@angular/core';
import type { DirectLink } from '../actions/endless-links';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';

@Service()
export class DirectLinkApiService {
  private readonly api = inject(ApiClient);

  getDirectLinks(appName: string) {
    return this.api.get<DirectLink[]>(appName, apiPath`/module-types/directlink/`);
  }
}

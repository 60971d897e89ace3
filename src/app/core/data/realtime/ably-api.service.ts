import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';

@Service()
export class AblyApiService {
  private readonly api = inject(ApiClient);

  getAblyToken(appName: string) {
    return this.api.get<{ token: string }>(appName, apiPath`/get-ably-token/`);
  }
}

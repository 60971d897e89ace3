import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';

@Service()
export class UserAccountApiService {
  private readonly api = inject(ApiClient);

  /** Asks the server to e-mail the user their personal data. A wrong password causes a 422 response. */
  requestPersonalData(app: string, password: string) {
    return this.api.post<unknown>(app, apiPath`/download-personal-data/`, { password });
  }

  deletePersonalData(app: string) {
    return this.api.post<unknown>(app, apiPath`/forget-me/`);
  }
}

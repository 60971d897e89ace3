import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';

@Service()
export class UserAccountApiService {
  private readonly api = inject(ApiClient);

  /** Makes the server e-mail the user their personal data. Responds with a 422 to a wrong password. */
  requestPersonalData(app: string, password: string) {
    return this.api.post<unknown>(app, apiPath`/download-personal-data/`, { password });
  }

  deletePersonalData(app: string) {
    return this.api.post<unknown>(app, apiPath`/forget-me/`);
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { map } from 'rxjs';
import type { TermsAndConditions } from './terms.model';

@Service()
export class TosApiService {
  private readonly api = inject(ApiClient);

  get(appUrl: string) {
    return this.api.get<TermsAndConditions>(appUrl, apiPath`/terms/`);
  }

  hasAccepted(appUrl: string) {
    return this.api
      .get<{ has_agreed: boolean }>(appUrl, apiPath`/terms/has-accepted/`)
      .pipe(map(({ has_agreed }) => has_agreed));
  }

  agree(appUrl: string) {
    return this.api.post<unknown>(appUrl, apiPath`/terms/agree/`);
  }
}

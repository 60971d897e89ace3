import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import type { UserAuthInfo } from '@core/authentication/authentication.model';

@Service()
export class SsoAuthService {
  private readonly http = inject(HttpClient);

  /** Exchanges an identity provider's token for a login. */
  validate(token: string) {
    const url = API_URLS.rootUrl(apiPath`auth/exchange-token/`);
    return this.http.post<UserAuthInfo & { otp_signature?: string }>(url, { token });
  }
}

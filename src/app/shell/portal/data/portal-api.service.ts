import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/api-client.service';
import { apiPath } from '@core/api/api-path';
import { API_URLS } from '@core/api/api-urls';
import type { PortalApp, PortalModuleSettings } from '@core/portal/portal.model';
import { defer, map } from 'rxjs';

@Service()
export class PortalApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  getPortalApps(appName: string, moduleId: number) {
    return this.api.get<PortalApp[]>(appName, apiPath`/modules/${moduleId}/portal/apps/`);
  }

  getPortalApp(appName: string, moduleId: number, id: number) {
    return this.api.get<PortalApp>(appName, apiPath`/modules/${moduleId}/portal/apps/${id}/`);
  }

  getPortalModule(appName: string, moduleId: number) {
    return this.api.get<PortalModuleSettings>(appName, apiPath`/modules/${moduleId}/portal/`);
  }

  /** What the child needs comes in the headers, where the server has anything to hand over. */
  authorisePortalNavigation(appName: string, moduleId: number, id: number) {
    const path = apiPath`/modules/${moduleId}/portal/apps/${id}/authorize/`;
    return defer(() => this.http.post(API_URLS.fullUrl(appName, path), {}, { observe: 'response' })).pipe(
      map(({ headers }) => ({
        token: headers.get('Authorization')?.replace(/^Token /, ''),
        otpSignature: headers.get('OTPSignature'),
      })),
    );
  }
}

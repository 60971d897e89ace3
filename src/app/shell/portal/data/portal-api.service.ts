import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { PortalApp, PortalModuleSettings } from '@core/app/portal/portal.model';
import { map } from 'rxjs';

@Service()
export class PortalApiService {
  private readonly api = inject(ApiClient);

  getPortalApps(appName: string, moduleId: number) {
    return this.api.get<PortalApp[]>(appName, apiPath`/modules/${moduleId}/portal/apps/`);
  }

  getPortalApp(appName: string, moduleId: number, id: number) {
    return this.api.get<PortalApp>(appName, apiPath`/modules/${moduleId}/portal/apps/${id}/`);
  }

  getPortalModule(appName: string, moduleId: number) {
    return this.api.get<PortalModuleSettings>(appName, apiPath`/modules/${moduleId}/portal/`);
  }

  /** Returns the credentials for one of the portal's events. The server sends them in headers, which may be missing. */
  authorisePortalNavigation(appName: string, moduleId: number, id: number) {
    const path = apiPath`/modules/${moduleId}/portal/apps/${id}/authorize/`;
    return this.api.postResponse(appName, path, {}).pipe(
      map(({ headers }) => ({
        token: headers.get('Authorization')?.replace(/^Token /, ''),
        otpSignature: headers.get('OTPSignature'),
      })),
    );
  }
}

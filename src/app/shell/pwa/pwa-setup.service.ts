import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';

const MANIFEST_PATH = apiPath`/manifest.json`;

/** Points the page at the open event's web manifest, so that each event installs as an app of its own. */
@Service()
export class PwaSetupService {
  private readonly api = inject(ApiClient);

  fetchRemoteManifest(appName: string) {
    return this.api.get<unknown>(appName, MANIFEST_PATH);
  }

  setWebManifest(appName: string): void {
    this.removeExistingManifest();
    const href = API_URLS.fullUrl(appName, MANIFEST_PATH);
    document.head.append(Object.assign(document.createElement('link'), { rel: 'manifest', href }));
  }

  removeExistingManifest(): void {
    document.querySelector('link[rel=manifest]')?.remove();
  }
}

import { DOCUMENT, inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/api-client.service';
import { apiPath } from '@core/api/api-path';
import { API_URLS } from '@core/api/api-urls';

const MANIFEST_PATH = apiPath`/manifest.json`;

/** Points the page at the open event's web manifest, so that each event installs as an app of its own. */
@Service()
export class PwaSetupService {
  private readonly api = inject(ApiClient);
  private readonly document = inject(DOCUMENT);

  fetchRemoteManifest(appName: string) {
    return this.api.get<unknown>(appName, MANIFEST_PATH);
  }

  setWebManifest(appName: string): void {
    this.removeExistingManifest();
    const href = API_URLS.fullUrl(appName, MANIFEST_PATH);
    this.document.head.append(Object.assign(this.document.createElement('link'), { rel: 'manifest', href }));
  }

  removeExistingManifest(): void {
    this.document.querySelector('link[rel=manifest]')?.remove();
  }
}

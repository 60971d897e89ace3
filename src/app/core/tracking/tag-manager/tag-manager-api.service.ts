import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TrackingTag } from './tracking-tag.model';

@Service()
export class TagManagerApiService {
  private readonly api = inject(ApiClient);

  fetchTags(app: string) {
    return this.api.get<TrackingTag[]>(app, apiPath`/tracking-tags/`);
  }
}

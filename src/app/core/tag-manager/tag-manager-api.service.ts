import { inject, Service } from '@angular/core';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { TrackingTag } from './tracking-tag.model';

@Service()
export class TagManagerApiService {
  private readonly api = inject(ApiClient);

  fetchTags(app: string) {
    return this.api.get<TrackingTag[]>(app, apiPath`/tracking-tags/`);
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { Observable } from 'rxjs';
import type { UploadUrlResponse } from './upload.model';

@Service()
export class AwsService {
  private readonly api = inject(ApiClient);

  getUploadUrl(appName: string, filename: string): Observable<UploadUrlResponse> {
    return this.api.post(appName, apiPath`/get-upload-url/`, { filename });
  }
}

import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { UploadUrlResponse } from './upload.model';

@Service()
export class AwsService {
  private readonly api = inject(ApiClient);

  getUploadUrl(appName: string, filename: string): Observable<UploadUrlResponse> {
    return this.api.post(appName, apiPath`/get-upload-url/`, { filename });
  }
}

import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { MeetingBookingConfig } from './meeting-booking-config.model';

/** The one meeting booking call that is made at start, apart so that the others need not be downloaded for it. */
@Service()
export class MeetingConfigApiService {
  private readonly api = inject(ApiClient);

  getMeetingBookingConfig(appName: string): Observable<MeetingBookingConfig> {
    return this.api.get(appName, apiPath`/mbookings/integration/`);
  }
}

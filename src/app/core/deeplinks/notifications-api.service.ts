import { inject, Service } from '@angular/core';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';

@Service()
export class NotificationsApiService {
  private readonly api = inject(ApiClient);

  getNotificationDeeplink(appName: string, notificationId: number | string) {
    return this.api.get<{ deeplink?: string | null }>(appName, apiPath`/me/notifications/${notificationId}/deeplink/`);
  }
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';

@Service()
export class NotificationsApiService {
  private readonly api = inject(ApiClient);

  getNotificationDeeplink(appName: string, notificationId: number | string) {
    return this.api.get<{ deeplink?: string | null }>(appName, apiPath`/me/notifications/${notificationId}/deeplink/`);
  }
}

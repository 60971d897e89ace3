import { inject, Service } from '@angular/core';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import type { TablePage } from '../api/api.model';
import { WriteQueue } from '../writing/write-queue';
import type { AlertRecord, NotificationRecord } from './alert.model';

export interface NotificationQuery {
  page?: number;
  limit?: number;
  /** Takes the place of the offset that `page` implies. */
  offset?: number;
  archived?: boolean;
  read?: boolean;
  search?: string;
}

@Service()
export class AlertsApiService {
  private readonly api = inject(ApiClient);

  /** For the changes to single alerts and rows of the inbox: what is unread is counted anew if one is stored meanwhile. */
  readonly writes = new WriteQueue();

  getAlerts(app: string) {
    return this.api.get<AlertRecord[]>(app, apiPath`/alerts/`);
  }

  getPagedNotifications(app: string, query: NotificationQuery) {
    const { page = 1, limit = 10, offset = (page - 1) * limit, search = '' } = query;
    return this.api.get<TablePage<NotificationRecord>>(app, apiPath`/me/notifications/table/`, {
      ...query,
      limit,
      offset,
      search,
    });
  }

  archiveNotification(app: string, id: number) {
    return this.api.post(app, apiPath`/me/notifications/${id}/archive/`);
  }

  unarchiveNotification(app: string, id: number) {
    return this.api.post(app, apiPath`/me/notifications/${id}/unarchive/`);
  }

  archiveAllNotifications(app: string) {
    return this.api.post(app, apiPath`/me/notifications/archive-all/`);
  }

  markNotificationAsRead(app: string, id: number | string) {
    return this.api.post(app, apiPath`/me/notifications/${id}/read/`);
  }

  markAllNotificationsAsRead(app: string) {
    return this.api.post(app, apiPath`/me/notifications/read-all/`);
  }

  sendRead(alertId: number, app: string) {
    return this.api.post(app, apiPath`/alerts/${alertId}/read/`);
  }
}

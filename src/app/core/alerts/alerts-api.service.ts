import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath, type ApiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { WriteQueue } from '@core/data/writing/write-queue';
import { StorageService } from '@core/device/storage/storage.service';
import { skip, tap, type Observable } from 'rxjs';

const inboxChangeKey = (app: string) => `${app}-inbox-changed`;

export interface NotificationQuery {
  limit?: number;
  offset?: number;
  archived?: boolean;
  read?: boolean;
  search?: string;
}

@Service()
export class AlertsApiService {
  private readonly api = inject(ApiClient);
  private readonly storage = inject(StorageService);

  /**
   * Queues writes that mark or archive a single notification. If such a write succeeds while the unread count is
   * loading, the count is fetched again, because the first response may be outdated.
   */
  readonly writes = new WriteQueue();

  getAlerts(app: string) {
    return this.api.get<AlertRecord[]>(app, apiPath`/alerts/`);
  }

  getPagedNotifications(app: string, query: NotificationQuery) {
    const { limit = 10, offset = 0, search = '' } = query;
    return this.api.get<TablePage<NotificationRecord>>(app, apiPath`/me/notifications/table/`, {
      ...query,
      limit,
      offset,
      search,
    });
  }

  archiveNotification(app: string, id: number) {
    return this.changeInbox(app, apiPath`/me/notifications/${id}/archive/`);
  }

  unarchiveNotification(app: string, id: number) {
    return this.changeInbox(app, apiPath`/me/notifications/${id}/unarchive/`);
  }

  archiveAllNotifications(app: string) {
    return this.changeInbox(app, apiPath`/me/notifications/archive-all/`);
  }

  markNotificationAsRead(app: string, id: number | string) {
    return this.changeInbox(app, apiPath`/me/notifications/${id}/read/`);
  }

  markAllNotificationsAsRead(app: string) {
    return this.changeInbox(app, apiPath`/me/notifications/read-all/`);
  }

  sendRead(alertId: number, app: string) {
    return this.changeInbox(app, apiPath`/alerts/${alertId}/read/`);
  }

  /** Emits when another browser tab has marked notifications as read, or has archived or restored some. */
  changesInOtherTab(app: string): Observable<unknown> {
    return this.storage.watch(inboxChangeKey(app)).pipe(skip(1));
  }

  private changeInbox(app: string, path: ApiPath) {
    return this.api.post(app, path).pipe(tap(() => this.storage.setStorageItem(inboxChangeKey(app), Date.now())));
  }
}

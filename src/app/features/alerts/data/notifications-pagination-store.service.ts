import { inject, Injectable } from '@angular/core';
import type { NotificationRecord } from '@core/alerts/alert.model';
import { AlertsApiService } from '@core/alerts/alerts-api.service';
import { AlertsActions, AlertsApiActions } from '@core/alerts/alerts.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { PaginationStore, type PageQuery, type PageRequest } from '@core/paging/pagination.store';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { finalize, takeUntil, type Observable } from 'rxjs';
import { AlertsFacadeService } from './alerts-facade.service';

interface InboxFilter {
  archived: boolean;
  /** Unset for both. */
  read?: boolean;
}

type InboxQuery = PageQuery & InboxFilter;

/** The rows of the alerts page. Every change to what is unread is reported to the slice, for the badges. */
@Injectable()
export class NotificationsPaginationStoreService extends PaginationStore<NotificationRecord, InboxQuery> {
  private readonly api = inject(AlertsApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly facade = inject(AlertsFacadeService);
  private readonly writing = new Set<string>();

  /** The rows on show are about to be replaced, not added to. */
  readonly isSearching = this.selectSignal(
    ({ isLoading, query, status }) => isLoading && query.page === 1 && status !== 'loading',
  );

  constructor() {
    super();
    inject(AblyMessagingService)
      .getPrivateEventStream<NotificationRecord>('notification_created')
      .pipe(takeUntil(this.destroy$))
      .subscribe((notification) => {
        const { read, archived, search } = this.get().query;
        if (!read && !archived) this.addItem(notification, { shiftsPages: !search });
      });
  }

  /** Starts afresh, so that one tab's rows never stand under another's name. */
  show(filter: Partial<InboxFilter>): void {
    this.initialise({ ...this.get().query, ...filter, page: 1 });
  }

  archiveNotification(notification: NotificationRecord): void {
    const { id } = notification;
    this.write(`archive ${id}`, this.api.archiveNotification(this.appName(), id), () => {
      const { read } = this.rows().find((row) => row.id === id) ?? notification;
      this.changeRow(id, { archived: true });
      if (!read) this.facade.dispatch(AlertsActions.decrementNotificationsBadge());
      this.facade.dispatch(AlertsApiActions.archiveSuccess());
    });
  }

  unarchiveNotification(id: number): void {
    this.write(`unarchive ${id}`, this.api.unarchiveNotification(this.appName(), id), () => {
      this.changeRow(id, { archived: false });
      this.facade.dispatch(AlertsApiActions.unarchiveSuccess());
    });
  }

  markNotificationAsRead(id: number): void {
    this.write(`read ${id}`, this.api.markNotificationAsRead(this.appName(), id), () => {
      this.changeRow(id, { read: true });
      this.facade.dispatch(AlertsActions.decrementNotificationsBadge());
      this.facade.dispatch(AlertsApiActions.markAsReadSuccess());
    });
  }

  archiveAllNotifications(): void {
    this.write('archive all', this.api.archiveAllNotifications(this.appName()), () => {
      this.reloadWithNothingUnread();
      this.facade.dispatch(AlertsApiActions.archiveAllSuccess());
    });
  }

  markAllNotificationsAsRead(): void {
    this.write('read all', this.api.markAllNotificationsAsRead(this.appName()), () => {
      this.reloadWithNothingUnread();
      this.facade.dispatch(AlertsApiActions.markAllAsReadSuccess());
    });
  }

  protected fetchResource(request: PageRequest<InboxQuery>) {
    return this.api.getPagedNotifications(this.appName(), request);
  }

  /** A double tap sends once, and the answer still counts when the page has been left. */
  private write(name: string, request$: Observable<unknown>, done: () => void): void {
    if (this.writing.has(name)) return;
    this.writing.add(name);
    request$
      .pipe(
        takeUntil(this.authentication.loginEnded$),
        finalize(() => this.writing.delete(name)),
      )
      .subscribe({ next: done, error: (error: unknown) => this.toastService.errorUnlessAnnounced(error) });
  }

  /** The row goes when it no longer belongs in the list on show, which may not be the one it was tapped in. */
  private changeRow(id: number, change: Partial<InboxFilter>): void {
    const { query } = this.get();
    const find = (row: NotificationRecord) => row.id === id;
    const differs = (flag: keyof InboxFilter) => flag in change && query[flag] === !change[flag];
    if (differs('read') || differs('archived')) this.removeItem(find);
    else this.patchItem({ find, newItem: change });
  }

  private reloadWithNothingUnread(): void {
    this.show({});
    this.facade.dispatch(AlertsActions.updateStoredNotificationCount({ count: 0 }));
  }
}

import { computed, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AlertsApiService } from '@core/alerts/alerts-api.service';
import type { TablePage } from '@core/api/http/api.model';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { injectAppName } from '@core/app/current-app-name';
import { LiveReader } from '@core/data/loading/live-reader.service';
import { PaginationStore, type PageQuery, type PageRequest } from '@core/data/paging/pagination.store';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { AlertsActions, AlertsApiActions } from '@core/overlays/notifications/alerts.actions';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { Actions, ofType } from '@ngrx/effects';
import { distinctUntilChanged, map, of, switchMap, tap, type Observable } from 'rxjs';
import { AlertsFacadeService } from './alerts-facade.service';

export interface InboxFilter {
  archived: boolean;
  /** `undefined`: both read and unread rows. */
  read?: boolean;
}

type InboxQuery = PageQuery & InboxFilter;

interface InboxChanges {
  newest: NotificationRecord[];
  /** The ids of rows that the server no longer lists. */
  removedIds: number[];
}

const NO_CHANGES: InboxChanges = { newest: [], removedIds: [] };

function findInboxChanges(
  { count, results }: TablePage<NotificationRecord>,
  currentRows: readonly NotificationRecord[],
): InboxChanges {
  const isListed = ({ id }: NotificationRecord) => results.some((row) => row.id === id);
  // Rows that are older than the response's last row may be on a later page, so they don't count as removed.
  const comparableRows =
    results.length === count ? currentRows : currentRows.slice(0, currentRows.findLastIndex(isListed) + 1);
  return { newest: results, removedIds: comparableRows.filter((row) => !isListed(row)).map(({ id }) => id) };
}

/** The rows of the alerts page. Reports each change of the unread count to the store, for the badges. */
@Injectable()
export class NotificationsPaginationStoreService extends PaginationStore<NotificationRecord, InboxQuery> {
  private readonly api = inject(AlertsApiService);
  private readonly appName = injectAppName();
  private readonly facade = inject(AlertsFacadeService);
  private readonly reader = inject(LiveReader);

  /** Whether the response to a pending request will replace the visible rows instead of adding to them. */
  readonly isSearching = computed(() => this.isLoading() && this.query().page === 1 && this.status() !== 'loading');

  constructor() {
    super();
    inject(AblyMessagingService)
      .getPrivateEventStream<NotificationRecord>('notification_created')
      .pipe(takeUntilDestroyed())
      .subscribe((notification) => {
        const { read, archived } = this.query();
        if (!read && !archived) this.addItem(notification);
      });
    // Updates the alert's row when the user reads the alert in its popup or on its card.
    inject<Actions>(Actions)
      .pipe(ofType(AlertsApiActions.markAlertAsReadSuccess), takeUntilDestroyed())
      .subscribe(({ alert }) => {
        for (const row of this.rows())
          if (row.alert?.id === alert.id && !row.read) this.changeRow(row.id, { read: true });
      });
    this.followInboxChanges()
      .pipe(takeUntilDestroyed())
      .subscribe(({ newest, removedIds }) => {
        if (this.status() !== 'loaded' || this.isSearching()) return;
        this.removeItem((row) => removedIds.includes(row.id));
        for (const row of newest.toReversed()) this.addItem(row);
      });
  }

  /** Clears the rows first, so that a tab of the page never shows another tab's rows. */
  applyFilter(filter: Partial<InboxFilter>): void {
    this.initialise({ ...this.query(), ...filter, page: 1 });
  }

  archiveNotification(notification: NotificationRecord): void {
    const { id } = notification;
    this.write(id, 'archive', this.api.archiveNotification(this.appName(), id), () => {
      const { read } = this.rows().find((row) => row.id === id) ?? notification;
      this.changeRow(id, { archived: true });
      if (!read) this.countAsRead(notification);
      this.facade.dispatch(AlertsApiActions.archiveSuccess());
    });
  }

  unarchiveNotification(id: number): void {
    this.write(id, 'unarchive', this.api.unarchiveNotification(this.appName(), id), () => {
      this.changeRow(id, { archived: false });
      this.facade.dispatch(AlertsApiActions.unarchiveSuccess());
    });
  }

  markNotificationAsRead(notification: NotificationRecord): void {
    const { id } = notification;
    this.write(id, 'read', this.api.markNotificationAsRead(this.appName(), id), () => {
      this.changeRow(id, { read: true });
      this.countAsRead(notification);
      this.facade.dispatch(AlertsApiActions.markAsReadSuccess());
    });
  }

  archiveAllNotifications(): void {
    this.write('all', 'archive', this.api.archiveAllNotifications(this.appName()), () => {
      this.reloadWithNothingUnread();
      this.facade.dispatch(AlertsApiActions.archiveAllSuccess());
    });
  }

  markAllNotificationsAsRead(): void {
    this.write('all', 'read', this.api.markAllNotificationsAsRead(this.appName()), () => {
      this.reloadWithNothingUnread();
      this.facade.dispatch(AlertsApiActions.markAllAsReadSuccess());
    });
  }

  protected fetchResource(request: PageRequest<InboxQuery>) {
    return this.api.getPagedNotifications(this.appName(), request);
  }

  /**
   * Reloads the newest rows when realtime messages may have been missed, or when another browser tab has changed the
   * inbox. Keeps the list's older rows. Adds new rows, and removes those that the user has archived elsewhere.
   */
  private followInboxChanges(): Observable<InboxChanges> {
    return this.requestedQueries.pipe(
      map(({ page, limit = 20, search = '', ...filter }) => ({ ...filter, limit, search })),
      distinctUntilChanged((one, other) => isDeepEqual(one, other)),
      switchMap((filter) =>
        this.reader.watchRecord({
          changes$: this.api.changesInOtherTab(this.appName()),
          read: () => of(NO_CHANGES),
          reload: () => {
            const currentRows = this.rows();
            return this.api.writes
              .readUpToDate(this.fetchResource({ ...filter, page: 1, offset: 0 }))
              .pipe(map((page) => findInboxChanges(page, currentRows)));
          },
          failure: () => NO_CHANGES,
        }),
      ),
    );
  }

  /** Applies the response even if the user has left the page in the meantime. */
  private write(record: number | 'all', change: string, request$: Observable<unknown>, onSuccess: () => void): void {
    this.api.writes.send({
      record,
      operation: { type: change },
      enqueue: 'if changed',
      send: () => request$.pipe(tap(onSuccess)),
    });
  }

  /**
   * Changes a row, or removes it if it no longer belongs in the list that is visible now. The user may have switched to
   * another list during the request.
   */
  private changeRow(id: number, change: Partial<InboxFilter>): void {
    const query = this.query();
    const find = (row: NotificationRecord) => row.id === id;
    const differs = (flag: keyof InboxFilter) => flag in change && query[flag] === !change[flag];
    if (differs('read') || differs('archived')) this.removeItem(find);
    else this.patchItem({ find, newItem: change });
  }

  private countAsRead({ alert }: NotificationRecord): void {
    this.facade.dispatch(
      alert ? AlertsApiActions.markAlertAsReadSuccess({ alert }) : AlertsActions.decrementNotificationsBadge(),
    );
  }

  private reloadWithNothingUnread(): void {
    this.applyFilter({});
    this.facade.dispatch(AlertsActions.updateStoredNotificationCount({ count: 0 }));
  }
}

import { NgTemplateOutlet } from '@angular/common';
import { Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { injectSearchControl } from '@core/navigation/history/restored-search';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { AlertsActions, AlertsTabEnum } from '@core/overlays/notifications/alerts.actions';
import { DIGEST_NOTIFICATION_ID } from '@core/overlays/notifications/notification.model';
import { NotificationsFacadeService } from '@core/overlays/notifications/notifications-facade.service';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { debounceDistinct } from '@core/util/streams/debounce-distinct';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { filter } from 'rxjs';
import { AlertsFacadeService } from '../../data/alerts-facade.service';
import {
  NotificationsPaginationStoreService,
  type InboxFilter,
} from '../../data/notifications-pagination-store.service';
import {
  AlertListFilterPanelComponent,
  AlertsFilterEnum,
} from '../../ui/alert-list-filter-panel/alert-list-filter-panel.component';
import { AlertListItemComponent } from '../../ui/alert-list-item.component';
import { NotificationActionsComponent } from '../../ui/notification-actions.component';
import { NotificationListItemComponent } from '../../ui/notification-list-item/notification-list-item.component';

@Component({
  selector: 'pv-alerts',
  imports: [
    AlertListFilterPanelComponent,
    AlertListItemComponent,
    IonContent,
    LoadingSpinnerComponent,
    LoadStateComponent,
    NgTemplateOutlet,
    NotificationActionsComponent,
    NotificationListItemComponent,
    ScrollLoaderComponent,
    SearchBarComponent,
    TranslatePipe,
  ],
  providers: [NotificationsPaginationStoreService],
  templateUrl: './alerts.component.html',
  styleUrl: './alerts.component.scss',
})
export class AlertsComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogs = inject(DialogService);
  private readonly facade = inject(AlertsFacadeService);

  protected readonly notificationsStore = inject(NotificationsPaginationStoreService);
  protected readonly currentTab = toSignal(this.facade.getCurrentTab());
  protected readonly searchInput = injectSearchControl();
  protected readonly restoredFilter = keepPageState('filter', (): InboxFilter => {
    const { archived, read } = this.notificationsStore.query();
    return { archived, read };
  })();
  protected readonly tabs = [
    { id: AlertsTabEnum.Current, label: 'ALERTS_MY_ALERTS_TAB' },
    { id: AlertsTabEnum.Archived, label: 'ALERTS_ARCHIVED_ALERTS_TAB' },
  ];

  constructor() {
    this.facade.dispatch(AlertsActions.enterPage());
    inject(NotificationsFacadeService)
      .getNotification(DIGEST_NOTIFICATION_ID)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(({ id }) => this.facade.dispatch(NotificationsActions.dismissNotification({ id })));
    this.notificationsStore.initialise({
      page: 1,
      limit: 20,
      archived: false,
      search: this.searchInput.value,
      ...this.restoredFilter,
    });
    if (this.restoredFilter?.archived)
      this.facade.dispatch(AlertsActions.changeTab({ newTab: AlertsTabEnum.Archived }));
    this.searchInput.valueChanges
      .pipe(debounceDistinct(200), takeUntilDestroyed())
      .subscribe((search) => this.notificationsStore.patchQuery({ search }));
  }

  protected changeTab(newTab: AlertsTabEnum): void {
    this.facade.dispatch(AlertsActions.changeTab({ newTab }));
    this.notificationsStore.applyFilter({ archived: newTab === AlertsTabEnum.Archived });
  }

  protected setFilter(selected: AlertsFilterEnum): void {
    this.notificationsStore.applyFilter({
      read: selected === AlertsFilterEnum.All ? undefined : selected === AlertsFilterEnum.Read,
    });
  }

  protected markAllRead(): void {
    this.confirm('ALERTS_MARK_ALL_READ_MESSAGE').subscribe(() => this.notificationsStore.markAllNotificationsAsRead());
  }

  protected archiveAll(): void {
    this.confirm('ALERTS_ARCHIVE_ALL_MESSAGE').subscribe(() => this.notificationsStore.archiveAllNotifications());
  }

  protected view({ id, custom_deeplink: customDeeplink }: NotificationRecord): void {
    this.facade.dispatch(
      NotificationsActions.apiDrivenNotificationActioned({ id: String(id), customDeeplink, canMarkAsRead: false }),
    );
  }

  protected openLink(url: string): void {
    this.facade.dispatch(NotificationsActions.alertLinkPressed({ url }));
  }

  private confirm(message: string) {
    return this.dialogs
      .showConfirm({
        title: 'ALERTS_BULK_ACTION_TITLE',
        message,
        cancelText: 'ALERTS_BULK_ACTION_CANCEL',
        confirmText: 'ALERTS_BULK_ACTION_CONFIRM',
      })
      .pipe(takeUntilDestroyed(this.destroyRef));
  }
}

import { TestBed } from '@angular/core/testing';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { AlertsActions, AlertsApiActions } from '@core/overlays/notifications/alerts.actions';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER } from 'rxjs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AlertsEffects } from './alerts.effects';
import { alertsFeature } from './alerts.reducer';
import { NotificationsPaginationStoreService } from './notifications-pagination-store.service';

const noMessages = { provide: AblyMessagingService, useValue: { getPrivateEventStream: () => NEVER } };

test('after missed messages, the list adds new rows, drops archived rows and keeps its older pages', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = (...ids: number[]) => ({ count: 6, results: ids.map((id) => ({ id })) });
  const { respond } = setUpStore(NotificationsPaginationStoreService, noMessages);
  const inbox = TestBed.inject(NotificationsPaginationStoreService);
  inbox.initialise({ page: 1, limit: 2, archived: false });
  respond('offset=0', page(6, 5));
  inbox.nextPage();
  respond('offset=2', page(4, 3));

  TestBed.inject(MissedMessagesService).reportGap();
  vi.advanceTimersByTime(10_000);
  respond('offset=0', page(7, 6));
  expect(inbox.rows().map(({ id }) => id)).toEqual([7, 6, 5, 4, 3]);

  inbox.nextPage();
  respond('offset=4', page(3, 2));
  expect(inbox.rows().map(({ id }) => id)).toEqual([7, 6, 5, 4, 3, 2]);

  TestBed.inject(MissedMessagesService).reportGap();
  vi.advanceTimersByTime(10_000);
  respond('offset=0', page(7, 5));
  expect(inbox.rows().map(({ id }) => id)).toEqual([7, 5, 4, 3, 2]);
});

test('a response from before an alert was read doesn’t mark the alert as unread again', () => {
  const { respond, dispatch } = setUpStore(
    provideEffects(AlertsEffects),
    NotificationsPaginationStoreService,
    noMessages,
  );
  const alert = { id: 1 } as AlertRecord;
  const page = (read: boolean) => ({ count: 1, results: [{ id: 11, read, alert }] });
  const inbox = TestBed.inject(NotificationsPaginationStoreService);
  inbox.initialise({ page: 1, archived: false });
  respond('offset=0', page(false));

  TestBed.inject(ReadRetryService).tryAgain('page');
  dispatch(AlertsActions.markAsRead({ alert }));
  respond('/alerts/1/read/');
  respond('offset=0', page(false));
  expect(inbox.rows()).toMatchObject([{ read: true }]);
  respond('offset=0', page(true));
  expect(inbox.rows()).toMatchObject([{ read: true }]);
});

test('reading an alert in several places lowers the badge once, and reading a new popup doesn’t lower it', () => {
  const { respond, dispatch, read } = setUpStore(
    provideState(alertsFeature),
    NotificationsPaginationStoreService,
    noMessages,
  );
  const alert = (id: number) => ({ id, alert_type: 'popup' }) as AlertRecord;
  const row = (id: number) => ({ id: id + 10, read: false, alert: alert(id) }) as NotificationRecord;
  const badge = () => read(alertsFeature.selectUnreadNotificationCount);
  const inbox = TestBed.inject(NotificationsPaginationStoreService);
  dispatch(AlertsApiActions.fetchAlertsSuccess({ alerts: [alert(1), alert(2)] }));
  dispatch(AlertsActions.updateStoredNotificationCount({ count: 5 }));
  inbox.initialise({ page: 1, archived: false });
  respond('offset=0', { count: 2, results: [row(1), row(2)] });

  dispatch(AlertsApiActions.markAlertAsReadSuccess({ alert: alert(1) }));
  expect(inbox.rows().map(({ read }) => read)).toEqual([true, false]);
  inbox.markNotificationAsRead(row(2));
  respond('/12/read/');
  expect(badge()).toBe(3);

  dispatch(AlertsActions.realtimeNewAlert({ alert: alert(3) }));
  for (const id of [1, 2, 3]) dispatch(AlertsApiActions.markAlertAsReadSuccess({ alert: alert(id) }));
  expect(badge()).toBe(3);

  // The message about the inbox row may arrive before or after the alert's own message. Either way, the alert counts
  // once.
  dispatch(AlertsActions.incrementNotificationsBadge({ alertId: 4 }));
  for (const id of [4, 5]) dispatch(AlertsActions.realtimeNewAlert({ alert: alert(id) }));
  for (const alertId of [5, 5]) dispatch(AlertsActions.incrementNotificationsBadge({ alertId }));
  expect(badge()).toBe(5);
  for (const id of [4, 5]) dispatch(AlertsApiActions.markAlertAsReadSuccess({ alert: alert(id) }));
  expect(badge()).toBe(3);
});

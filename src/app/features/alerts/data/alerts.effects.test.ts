import { NotificationsEffects } from '@core/alerts/notifications.effects';
import type { AlertRecord } from '@core/api/models/alert.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { IncomingAlertsService } from '@core/data/realtime/incoming-alerts.service';
import { AlertsActions, AlertsApiActions } from '@core/overlays/notifications/alerts.actions';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER, of } from 'rxjs';
import { expect, test } from 'vitest';
import { AlertsEffects } from './alerts.effects';
import { alertsFeature } from './alerts.reducer';

test('the badge is correct if alerts arrive or are tapped while the count loads', () => {
  const { respond, dispatch, read, request, requests } = setUpStore(
    provideState(alertsFeature),
    { provide: IncomingAlertsService, useValue: { alerts$: NEVER } },
    { provide: AuthenticationFacadeService, useValue: { hasAppAccessAndAuthenticated: () => of(true) } },
    provideEffects(AlertsEffects, NotificationsEffects),
  );
  const badge = () => read(alertsFeature.selectUnreadNotificationCount);
  const count = '/notifications/table/';
  dispatch(AlertsActions.fetchUnreadNotificationCount());
  const beforeAlert = request(count);
  dispatch(AlertsActions.incrementNotificationsBadge({ alertId: 7 }));
  expect(beforeAlert.cancelled).toBe(true);

  const beforeTap = request(count);
  dispatch(
    NotificationsActions.apiDrivenNotificationActioned({ id: '5', customDeeplink: '/demo', canMarkAsRead: true }),
  );
  expect(beforeTap.cancelled).toBe(true);
  expect(requests(count)).toEqual([]);
  expect(badge()).toBe(0);

  respond('/5/read/');
  respond(count, { count: 3, results: [{ id: 1, alert: { id: 8 } }, { id: 8 }] });
  expect(badge()).toBe(3);

  // After a reconnect, messages may announce alerts that have been counted already.
  for (const message of [{ alertId: 8 }, { alertId: 8, id: 1 }, { id: 8 }])
    dispatch(AlertsActions.incrementNotificationsBadge(message));
  expect(badge()).toBe(3);
  dispatch(AlertsActions.incrementNotificationsBadge({ id: 9 }));
  expect(badge()).toBe(4);

  const alert = { id: 8 } as AlertRecord;
  dispatch(AlertsApiActions.fetchAlertsSuccess({ alerts: [alert] }));
  dispatch(AlertsApiActions.markAlertAsReadSuccess({ alert }));
  dispatch(AlertsActions.incrementNotificationsBadge({ alertId: 8 }));
  expect(badge()).toBe(3);
});

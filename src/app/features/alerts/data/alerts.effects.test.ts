import { AlertArrivalsService } from '@core/alerts/alert-arrivals.service';
import { AlertsActions } from '@core/alerts/alerts.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER, of } from 'rxjs';
import { expect, test } from 'vitest';
import { AlertsEffects } from './alerts.effects';
import { alertsFeature } from './alerts.reducer';

test('the badge counts an alert that comes while the count is read', () => {
  const { answer, dispatch, read, request } = setUpStore(
    provideState(alertsFeature),
    { provide: AlertArrivalsService, useValue: { alerts$: NEVER } },
    { provide: AuthenticationFacadeService, useValue: { hasAppAccessAndAuthenticated: () => of(true) } },
    provideEffects(AlertsEffects),
  );
  dispatch(AlertsActions.fetchUnreadNotificationCount());
  const tooEarly = request('/notifications/table/');
  dispatch(AlertsActions.incrementNotificationsBadge({ alertId: 7 }));
  expect(tooEarly.cancelled).toBe(true);
  answer('/notifications/table/', { count: 3, results: [] });
  expect(read(alertsFeature.selectUnreadNotificationCount)).toBe(3);
});

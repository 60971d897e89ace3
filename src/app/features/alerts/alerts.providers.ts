import { provideBadgeCount } from '@core/app/title/badge-counts.service';
import { provideState } from '@ngrx/store';
import { alertsFeature } from './data/alerts.reducer';

export function provideAlerts() {
  return [provideState(alertsFeature), provideBadgeCount('alerts', alertsFeature.selectUnreadNotificationCount)];
}
